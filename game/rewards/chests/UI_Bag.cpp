/*
 * Dresses the one kit bag for its occasion. A name picks a row of the table, whose ink colours
 * cloth and shade, and the front then carries either the row's sign on a small plate or the crest
 * of a season's club, never both.
 */
#include "game/rewards/chests/UI_Bag.h"

#include <algorithm>

#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/windows/UI_Crest.h"
#include "game/net/save/GameProgress.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "runtime/ui/UiPlate.h"

namespace {

struct BagLook {
    std::string_view name;
    Ink ink;
    const char* sign;
};
// The plain bag must stay first, since SetLook falls back to the first row. A row without a sign
// shows the crest, and of two rows with one name only the upper is found.
constexpr BagLook bagLooks[] = {
    {"bag", inks::Flare, nullptr},
    {"bag_hero", inks::Sky, "icon_player_large"},
    {"bag_activity", inks::Rose, "icon_jigsaw_large"},
    {"bag_activity1", inks::Bottle, "icon_jigsaw_large"},
    {"bag_activity2", inks::Royal, "icon_jigsaw_large"},
    {"bag_activity3", inks::Teal, "icon_jigsaw_large"},
    {"bag_outer_build", inks::Orange, "icon_build_large"},
    {"bag_worldcup2022", inks::Violet, "icon_calendar_large"},
    {"bag_challenge3", inks::Orange, "icon_calendar_large"},
    {"bag_challenge4", inks::Royal, "icon_calendar_large"},
    {"bag_challenge5", inks::Plum, "icon_calendar_large"},
    {"bag_instance", inks::Claret, "icon_road_large"},
    {"bag_minigame", inks::Mint, "icon_power_large"},
    {"bag_pvp_special", inks::Sky, "icon_duel_large"},
    {"bag_wc26_single", inks::Violet, "icon_cards_large"},
    {"bag_wc26_all", inks::Rose, "icon_trophy_large"},
    {"bag_star1", inks::Teal, "icon_star_large"},
    {"bag_star2", inks::Royal, "icon_star_large"},
    {"bag_star3", inks::Flare, "icon_star_large"},
    {"bag_white", inks::Chalk, "icon_medal_large"},
    {"bag_black", inks::Plum, "icon_star_large"},
};

}   // namespace

void UI_Bag::Describe(rt::Fields<UI_Bag>& saved) {
    saved("cloth", &UI_Bag::cloth);
    saved("shade", &UI_Bag::shade);
    saved("sign", &UI_Bag::sign);
    saved("crest", &UI_Bag::crest);
}

void UI_Bag::SetLook(std::string_view name) {
    const BagLook* look = std::ranges::find(bagLooks, name, &BagLook::name);
    if (look == std::end(bagLooks)) look = bagLooks;
    cloth->SetColor(look->ink.color);
    shade->SetColor(look->ink.shade);
    // The parent is the plate under the sign, so both come and go together.
    ui::Show(ui::ParentOf(sign), look->sign != nullptr);
    ui::Show(crest, !look->sign);
    if (look->sign) {
        // A Chalk plate would vanish on the Chalk cloth of "bag_white", so that bag gets a Flare
        // one.
        const Ink& plate = look->ink == inks::Chalk ? inks::Flare : inks::Chalk;
        ui::ParentOf(sign)->Get<rt::UiPlate>()->SetColor(plate.color);
        return sign->SetSprite(Common::ResourcesManager::Instance().GetSprite("LargeIcons", look->sign));
    }
    // Looks one step behind the raw progress, but never below 1: 30 asks for 29, while 1 and 0
    // both ask for 1.
    const auto* season = PZ::GameData::GetSeasonByProgress(std::max(GameProgress::RawProgress() - 1, 1), {});
    crest->Show(season ? PZ::GameDataEffective::GetSeasonClub(season->Id, false) : nullptr);
}
