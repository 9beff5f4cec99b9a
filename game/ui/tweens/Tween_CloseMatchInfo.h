#pragma once

#include "game/ui/tweens/Tween_Close.h"
#include "runtime/scene/Fields.h"

/// Up and away: the window before a match.
class Tween_CloseMatchInfo : public Tween_Close {
public:
    static void Describe(rt::Fields<Tween_CloseMatchInfo>& saved) { saved.Inherit<Tween_Close>(); }

private:
    void Created() override;
    rt::Routine DelayClose() override;
};
