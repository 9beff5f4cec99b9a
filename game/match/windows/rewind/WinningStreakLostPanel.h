#pragma once

#include "runtime/scene/Component.h"
#include "runtime/ui/UiText.h"

/// Inside a rewind offer: declining costs the win streak, which has a factor in the building event and
/// another in the jigsaw, or the season award's bonus for a first try, or both.
class WinningStreakLostPanel : public rt::Component {
public:
    static void Describe(rt::Fields<WinningStreakLostPanel>& saved);

private:
    void Created() override;
    void Enabled() override;

    rt::Ref<rt::UiText> txtMultiple, jigsawMultiple;
    rt::Ref<rt::UiBox> imgOuterBuild, imgSeasonAward;
    rt::Ref<rt::Object> textOuterBuild, textSeasonAward;
    float seasonAwardLift = 20;
    rt::Vec2 _imgOuterBuildHome, _imgSeasonAwardHome;
};
