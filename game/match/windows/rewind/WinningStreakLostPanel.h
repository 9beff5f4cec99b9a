#pragma once

#include "runtime/scene/Component.h"
#include "runtime/ui/UiText.h"

/// Inside a rewind offer: declining costs the factor of the building event, and perhaps the season award's
/// bonus for a first try.
class WinningStreakLostPanel : public rt::Component {
public:
    static void Describe(rt::Fields<WinningStreakLostPanel>& saved);

    void Refresh(int nextMultiplier, bool losesFirstClear);

private:
    void Created() override;
    void Enabled() override;

    rt::Ref<rt::UiText> txtMultiple;
    rt::Ref<rt::UiBox> imgOuterBuild, imgSeasonAward;
    rt::Ref<rt::Object> textOuterBuild, textSeasonAward;
    float seasonAwardLift = 20;
    rt::Vec2 _imgOuterBuildHome, _imgSeasonAwardHome;
};
