#pragma once

#include <memory>
#include <string>
#include <vector>

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiText.h"

/// Labels below it that are designed equally large stay so: when one must shrink for a long word, they all
/// do. Those whose box follows their words are left alone.
class EvenLetters : public rt::Component {
public:
    static void Describe(rt::Fields<EvenLetters>&) {}

private:
    struct Label {
        rt::Ref<rt::UiText> text;
        float designed = 0;
        float fitting = 0;   // what it would take by itself
        std::string measured;
        rt::Vec2 box;
        int fonts = -1;
    };

    void LateUpdate() override;
    void Gather(const rt::Object& object, std::vector<Label*>& shown);
    Label& Known(rt::UiText& text);

    std::vector<std::unique_ptr<Label>> labels;
};
