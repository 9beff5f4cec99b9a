/*
 * Sets up the day's match, shows both camps on two toggles, and starts the match for the one that
 * is on. The match is set up twice: on opening, so that the window has something to draw from, and
 * in Choose with the side really taken. Choose then saves, logs, closes and raises OnStart, in
 * that order. If either setup fails, the match is not started.
 */
#include "game/events/camp/Win_ChooseMatchSide.h"

#include <algorithm>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/controller/StoredDifficulty.h"
#include "game/match/windows/UI_ClubSide.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/dialogs/WindowCloseSelf.h"
#include "game/ui/pictures/FlagHelper.h"
#include "runtime/core/Text.h"

void Win_ChooseMatchSide::Describe(rt::Fields<Win_ChooseMatchSide>& saved) {
    saved("clubToggles", &Win_ChooseMatchSide::clubToggles);
    saved("chooseBtn", &Win_ChooseMatchSide::chooseBtn);
    saved("closeBtn", &Win_ChooseMatchSide::closeBtn);
}

void Win_ChooseMatchSide::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    day = PZ::GameDataEffective::Now().DailyChallengeProgress;
    // Comes before the drawing, since ShowSide reads the competition's colours from the current
    // match.
    if (!PZ::GameDataEffective::SetupForDailyChallenge(false, day, false))
        throw rt::Error("no match is set up");
    CloseOnClick(closeBtn);
    chooseBtn->Clicked.Add(this, &Win_ChooseMatchSide::Choose);

    // A day without camps throws here, so the window never goes on with an empty side.
    const CampSides sides = CampSidesOf(day).value();
    const auto [inkA, inkB] = UI_ClubSide::InksOfTheDay();
    ShowSide(clubToggles[0]->Owner(), sides[0], inkA);
    ShowSide(clubToggles[1]->Owner(), sides[1], inkB);
    // Any parameter but 1, or none at all, starts on camp A.
    clubToggles[TryParameterAs<int>(parameter) == 1]->SetOn(true);
}

void Win_ChooseMatchSide::ShowSide(rt::Object& toggle, const CampSide& side, const Ink& ink) {
    using namespace PZ::GameData;
    const Club& club = *side.club;
    toggle.GetBelow<UI_ClubSide>(true)->Print(club, ink, side.kit);
    toggle.FindBelow("Uniform")->Get<UI_CampSign>()->Show(side);
    ui::SetWritten(toggle.FindBelow("Name")->Get<rt::UiText>(), GetString(club.NameStr));

    // The flag and the name of the nation are for ordinary clubs. A national team would only
    // repeat itself, and the avatars in the special list go without.
    const bool hasNation = !club.Nation.empty() && !club.IsNationalTeam() &&
                           std::ranges::count(TeamAvatarHelper::SpecialTeamAvatar, club.AvatarId) == 0;
    toggle.FindBelow("Flag")->SetActive(hasNation);
    toggle.FindBelow("Nation")->SetActive(hasNation);
    if (hasNation) {
        toggle.FindBelow("Flag")->Get<rt::UiImage>()->SetSprite(FlagHelper::GetNationSprite(club.Nation));
        ui::SetWritten(toggle.FindBelow("Nation")->Get<rt::UiText>(), GetNationName(club.Nation));
    }
    for (const auto& [name, color] : {std::pair{"Deco0", eCompetitionColor::TransferMain},
                                      {"Deco1", eCompetitionColor::TransferSecond}}) {
        toggle.FindBelow(name)->SetActive(!PZ::ABTest::CompetitionColorPlanB());
        toggle.FindBelow(name)->Get<rt::UiGraphic>()->SetColor(GetCompetitionColorById(
            PZ::GameDataEffective::Now().Competition->Id, color, PZ::ABTest::CompetitionColorVariant()));
    }
}

void Win_ChooseMatchSide::DisableClose() {
    ui::Show(closeBtn, false);
    // The button is not the one way out, so this part is switched off too.
    Get<WindowCloseSelf>()->SetEnabled(false);
}

void Win_ChooseMatchSide::Choose() {
    // A further tap while the window is no longer open must not save and start a second time.
    if (!IsOpen()) return;
    const int side = clubToggles[1]->IsOn();
    // When the setup fails nothing is saved and OnStart is not raised; the window just goes.
    if (!PZ::GameDataEffective::SetupForDailyChallenge(side == 1, day, true)) return Close();
    // Only a choice for today's match is kept; playing another day leaves the saved one alone.
    // UI_CampPanel reads the two values as a pair, so they must be written together.
    if (day == PZ::ABTest::DailyChallengeProgress()) {
        EasySave::SetInt(saveKey::dailyChallengeSide, side);
        EasySave::SetInt(saveKey::dailyChallengeProgress, day);
    }
    EventLog::LogEvent("daily_challenge_choose_side", {{"day", day}, {"team", side}});
    Close();
    // Done ahead of OnStart, so that the match begins with the new difficulty.
    if (PZ::ABTest::DailyChallengeDynamicDifficulty())
        PZ::StoredDifficulty::CalculateDailyChallengeDiff(true, false);
    OnStart();
}
