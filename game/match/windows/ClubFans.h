#pragma once

#include "game/gamedata/career/SeasonClub.h"
#include "game/match/windows/UI_ClubSide.h"
#include "runtime/scene/Fields.h"

/// Prints its crowd like the one beside a wide window: in the shade of the player's club.
class ClubFans : public rt::Component {
public:
    static void Describe(rt::Fields<ClubFans>&) {}
    static rt::Color Ink() {
        const PZ::GameData::Club* club = PZ::GameData::MySeasonClub();
        return club ? UI_ClubSide::InkOf(*club).shade : inks::Night.color;
    }

private:
    void LateUpdate() override { Get<rt::UiGraphic>()->SetColor(Ink()); }
};
