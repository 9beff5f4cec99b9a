/*
 * Lets the player choose his team for the next legendary tournament, in a scene that leads on to
 * the main menu. The scene's Start sets up the tournament, opens the window and listens for its
 * choice. The window shuffles the season's choices over its slices, and ClubIndex keeps the way
 * back from slot to choice. LetSign holds the button until the shirts are there. ConfirmClub
 * stores the choice and raises the slot, upon which the scene completes the setup and leaves.
 */
#include "game/career/transfer/Win_ChooseLegendaryMatchClub.h"

#include <algorithm>

#include "game/career/WindowID.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/SceneHelper.h"
#include "game/level/activities/Activities.h"
#include "game/net/save/LocalDataBase.h"
#include "game/ui/Splash.h"
#include "game/ui/controls/Optional.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Random.h"
#include "runtime/scene/Fields.h"

using Common::ViewManager;
namespace WindowID = Common::WindowID;

void Win_ChooseLegendaryMatchClub::Describe(rt::Fields<Win_ChooseLegendaryMatchClub>& saved) {
    saved("Title", &Win_ChooseLegendaryMatchClub::Title);
    saved("Subtitle", &Win_ChooseLegendaryMatchClub::Subtitle);
    saved("clubToggle", &Win_ChooseLegendaryMatchClub::clubToggle);
    saved("chooseBtn", &Win_ChooseLegendaryMatchClub::chooseBtn);
}

void Win_ChooseLegendaryMatchClub::OnOpen(const std::any& parameter) {
    using namespace PZ::GameData;
    WindowBase::OnOpen(parameter);
    const LegendarySeason* season = GetLegendarySeasonById(LocalDataBase::LegendarySeasonId());
    const auto* competition =
        season ? GetLegendaryCompetition(season->CompId, season->ClubChoices[0]) : nullptr;
    if (!competition) throw rt::Error("there is no legendary tournament");
    const std::string_view type = NamesOf(season->Type)[static_cast<size_t>(season->Type)];
    ui::SetWritten(Title, GetString(competition->NameStr));
    ui::SetWritten(Subtitle, GetString("Str_" + std::string(type)));

    // Counting ends at the first id without a club, so ClubIndex holds 0, 1, 2 and so on for the
    // choices before it. Shuffled to {2, 0, 1}, slot 0 shows choice 2.
    for (const std::string& id : season->ClubChoices) {
        if (!GetClubById(id)) break;
        ClubIndex.push_back(static_cast<int>(ClubIndex.size()));
    }
    rt::Random::Shared().Shuffle(std::span(ClubIndex));
    for (size_t slot = 0; slot < ClubIndex.size(); ++slot) {
        const Club& club = *GetClubById(season->ClubChoices[ClubIndex[slot]]);
        // `at` throws when there are more clubs than slices, so past this loop ClubIndex is no
        // longer than clubToggle.
        clubToggle.at(slot)->Show(club, true);
        if (club.IsNationalTeam()) clubToggle[slot]->ShowNote("legendary_nation");
    }
    clubToggle.at(0)->Choice().SetOn(true);
    chooseBtn->Clicked.Add(this, &Win_ChooseLegendaryMatchClub::ConfirmClub);
    // Locked before LetSign starts, because LetSign unlocks it and a later lock would remain.
    chooseBtn->SetInteractable(false);
    StartCoroutine(LetSign());
}

rt::Routine Win_ChooseLegendaryMatchClub::LetSign() {
    co_await rt::Until([this] {
        return std::ranges::none_of(clubToggle, [](const auto& club) { return club->AwaitsShirt(); });
    });
    chooseBtn->SetInteractable(true);
}

void Win_ChooseLegendaryMatchClub::ConfirmClub() {
    const auto chosen =
        std::ranges::find_if(clubToggle, [](const auto& club) { return club->Choice().IsOn(); });
    const auto slot = static_cast<int>(chosen - clubToggle.begin());
    // With no toggle on, the search ends at clubToggle's size, which this test turns away too.
    if (slot >= std::ssize(ClubIndex)) return;
    // Stores the place among the season's choices, not the slot: with {2, 0, 1}, slot 0 stores 2.
    PZ::GameDataEffective::ChooseLegendaryMatchClub(ClubIndex[slot]);
    // Toggles and button are locked before the event, so no second choice can follow the stored
    // one.
    for (const auto& club : clubToggle) club->Choice().SetInteractable(false);
    chooseBtn->SetInteractable(false);
    OnClubConfirmed.Raise(slot);
}

void UI_ChooseLegendaryMatchClub::Start() {
    Splash::SendStartUpEvent();
    (void)PZ::GameDataEffective::SetupForLegendaryMatch(false);   // moves on to the next tournament
    // The window reads the stored season id as it opens, so the step to the next tournament has to
    // come first.
    auto* window = ViewManager::Instance().OpenWindow<Win_ChooseLegendaryMatchClub>(
        WindowID::Win_ChooseLegendaryMatchClub, {.closeOther = true});
    if (!window) return SceneHelper::SwitchToMainMenu();
    window->OnClubConfirmed.Add(this, &UI_ChooseLegendaryMatchClub::OnClubConfirmed);
    Introduce();
}

/// The first time he reads what these matches are before he must choose.
void UI_ChooseLegendaryMatchClub::Introduce() {
    constexpr const char* key = "legendary_match_prompted";
    // A prompt that does not open leaves the key unset, and the next visit tries again.
    if (rt::Settings::GetInt(key) != 0 ||
        !ViewManager::Instance().OpenWindow(WindowID::Win_LegendaryMatchPrompt))
        return;
    LegendaryMatchManager::Instance().SetPrompted();   // or its panel would say it all again
    rt::Settings::SetInt(key, 1);
    rt::Settings::Flush();
}

// The slot is not needed here: ConfirmClub has stored the choice before it raises the event.
void UI_ChooseLegendaryMatchClub::OnClubConfirmed(int /*slot*/) {
    (void)PZ::GameDataEffective::SetupForLegendaryMatch(true);   // the menu opens all the same
    SceneHelper::SwitchToMainMenu(
        [] { ViewManager::Instance().CloseWindow(WindowID::Win_ChooseLegendaryMatchClub, false); });
}
