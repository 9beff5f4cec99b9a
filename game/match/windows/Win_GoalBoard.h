#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/UiText.h"

/// Names the scorer and the minute while he celebrates his goal.
class Win_GoalBoard : public Common::WindowBase {
public:
    /// Without one it is the hero's, in the level that is being played.
    struct Goal {
        std::string scorer;   // as he is called; empty: the hero, with his card
        int minute = -1;      // a shoot-out has none
    };
    static void Describe(rt::Fields<Win_GoalBoard>& saved);

    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::UiText> heroName, time;
};
