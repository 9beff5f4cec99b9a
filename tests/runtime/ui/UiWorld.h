#pragma once

#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Input.h"
#include "runtime/device/Profile.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Object.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/Register.h"
#include "runtime/ui/UiImage.h"

/// A canvas on a screen that nobody sees. Canvas units are pixels unless the screen is told otherwise.
class UiWorld {
public:
    explicit UiWorld(int width = 1242, int height = 2208) {
        rt::ClockDriver::Reset();
        rt::RegisterUi();
        rt::Profile::Current().screenWidth = width;
        rt::Profile::Current().screenHeight = height;
        rt::Ui::Start();
        root = &rt::Object::Create("Canvas");
        root->Add<rt::UiBox>();
        root->Add<rt::Canvas>();
    }
    ~UiWorld() { rt::Statics::DestroyAll(); }

    rt::Object& Root() { return *root; }
    rt::Canvas& Canvas() { return *root->Get<rt::Canvas>(); }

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

    void Step(int frames = 1, double seconds = 0.02) {
        while (frames-- > 0) rt::Frame::Run(seconds);
    }
    void Tap(rt::Vec2 at) {
        rt::InputFeed::TouchDown(0, at);
        Step();
        rt::InputFeed::TouchUp(0, at);
        Step();
    }
    void Drag(rt::Vec2 from, rt::Vec2 to, int steps = 4) {
        rt::InputFeed::TouchDown(0, from);
        Step();
        for (int step = 1; step <= steps; ++step) {
            rt::InputFeed::TouchMove(
                0, rt::Lerp(from, to, static_cast<float>(step) / static_cast<float>(steps)));
            Step();
        }
        rt::InputFeed::TouchUp(0, to);
        Step();
    }

private:
    rt::Ref<rt::Object> root;
};
