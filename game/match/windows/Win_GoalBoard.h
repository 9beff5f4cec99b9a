#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/UiText.h"

/// Names the hero and the minute while he celebrates his goal.
class Win_GoalBoard : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_GoalBoard>& saved);

    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::UiText> heroName, time;
};
