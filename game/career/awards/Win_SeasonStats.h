#pragma once

#include <string>
#include <vector>

#include "game/foundation/windows/WindowBase.h"
#include "game/gamedata/career/Season.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/LayoutParts.h"

class UI_TourStand;

/// A season at a glance: goals, stars, assists, and a strip of its shirts and trophies. Open it with the
/// season's id.
class Win_SeasonStats : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_SeasonStats>& saved);

    void OnOpen(const std::any& parameter) override;

    rt::Delegate<> playAction;   // set by the opener

private:
    void ShowShirts(const PZ::GameData::Season& season);
    void RefreshSuit(const PZ::GameData::Season& season, int teamAvatarId, int number);
    void ShowTrophies(int seasonId);
    void CentreStrip();

    rt::Ref<StringID> title;
    rt::Ref<rt::Button> closeBtn, continueBtn, playBtn;
    rt::Ref<rt::RowLayout> content;
    rt::Ref<UI_TourStand> suit, trophy;
    rt::Ref<rt::UiText> goal, star, assist;
};
