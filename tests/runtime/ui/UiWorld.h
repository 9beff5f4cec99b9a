#pragma once

#include <utility>

#include "runtime/device/Input.h"
#include "runtime/device/Profile.h"
#include "runtime/scene/Frame.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "tests/TestGame.h"

/// A test game with one canvas. Its units are pixels unless the screen has another width.
class UiWorld : public TestGame {
public:
    explicit UiWorld(int width = 1242, int height = 2208) {
        rt::Profile::Current().screenWidth = width;
        rt::Profile::Current().screenHeight = height;
        root = rt::Object::Create("Canvas");
        root->Add<rt::UiBox>();
        root->Add<rt::Canvas>();
    }

    rt::Object& Root() { return *root; }

    /// A visible box, placed by its lower left corner.
    rt::Object& Box(const char* name, rt::Rect area, rt::Object* parent = nullptr) {
        rt::Object& object = rt::Object::Create(name, parent ? parent : root.Get());
        auto& box = object.Add<rt::UiBox>();
        box.SetAnchors({0, 0}, {0, 0});
        box.SetPivot({0, 0});
        box.SetSizeDelta({area.width, area.height});
        box.SetAnchoredPosition({area.x, area.y});
        object.Add<rt::UiImage>();
        return object;
    }
    /// The same with a component.
    template <class T>
    T& Make(const char* name, rt::Rect area, rt::Object* parent = nullptr) {
        return Box(name, area, parent).Add<T>();
    }

private:
    rt::Ref<rt::Object> root;
};

/// Collects what happened, in order: "a b c".
struct Trace {
    std::string text;
    void operator()(std::string_view event) { text += (text.empty() ? "" : " ") + std::string(event); }
    std::string Take() { return std::exchange(text, {}); }
};
