#pragma once

#include "runtime/math/Vec.h"
#include "runtime/scene/Component.h"

namespace rt {
class UiGraphic;
}

namespace PZ {

/// A sign at the goal of a score level, with the score that opens it: the red one bars the goal, the green
/// one says that it is open.
class GoalBlock : public rt::Component {
public:
    static void Describe(rt::Fields<GoalBlock>& saved);

    void Reset(bool isShown, int score);
    void ShowScore(int score);
    void Blink();
    void Fade(float from, float to);
    float Alpha() const;   // 0 while it is hidden

private:
    rt::Ref<rt::UiGraphic> plate;
    rt::Color color;   // of the plate at rest
};

}   // namespace PZ
