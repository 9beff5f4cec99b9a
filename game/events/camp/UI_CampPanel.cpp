/*
 * Fills the camp part of the poster from three sources: the current match for the days, the save
 * for the side chosen, and the camp scores for the totals. Show sets it all up and puts
 * RefreshScore on a schedule, so scores that arrive later still reach the labels and the bar.
 * Depending on how the offer starts, either ShowNext or ShowPrevious brings up its button, and
 * both buttons lead to the same list of results.
 */
#include "game/events/camp/UI_CampPanel.h"

#include "game/events/WindowID.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/windows/UI_ClubSide.h"
#include "game/match/windows/Win_MatchInfo.h"
#include "game/net/link/CampScore.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/DailyFlags.h"
#include "game/ui/controls/Optional.h"
#include "runtime/device/Profile.h"

void UI_CampPanel::Describe(rt::Fields<UI_CampPanel>& saved) {
    using Self = UI_CampPanel;
    saved("competition", &Self::competition);
    saved("title", &Self::title);
    saved("campA", &Self::campA);
    saved("campB", &Self::campB);
    saved("videoCount", &Self::videoCount);
    saved("slider", &Self::slider);
    saved("colors", &Self::colors);
    saved("select0", &Self::select0);
    saved("select1", &Self::select1);
    saved("infoBtn", &Self::infoBtn);
    saved("next", &Self::next);
    saved("previous", &Self::previous);
    saved("nextSides", &Self::nextSides);
    saved("winner", &Self::winner);
    saved("nextText", &Self::nextText);
    saved("previousText", &Self::previousText);
    saved("nextInfo", &Self::nextInfo);
    saved("nextLoading", &Self::nextLoading);
}

void UI_CampPanel::Show(const DailyOffer& offer) {
    using PZ::ABTest;
    // The day's match must be set up before, since its scene is read straight away.
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    Owner().SetActive(true);
    ui::Show(competition, false);
    if (!match.Scene->InfoStr.empty()) ui::SetWritten(title, PZ::GameData::GetString(match.Scene->InfoStr));
    const auto [inkA, inkB] = UI_ClubSide::InksOfTheDay();
    colors[0]->SetColor(inkA.color);
    colors[1]->SetColor(inkB.color);
    RefreshScore();
    Schedule(&UI_CampPanel::RefreshScore, 1, 1);
    infoBtn->Clicked.Add(
        {this,
         [] { Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_PKInfo, {.onTop = true}); }});

    // A saved side counts only together with the day it was saved for. A choice from an earlier
    // day leaves both marks off.
    const bool hasChosen =
        EasySave::GetInt(saveKey::dailyChallengeProgress, -1) == ABTest::DailyChallengeProgress();
    const bool isForB = EasySave::GetInt(saveKey::dailyChallengeSide, -1) == 1;
    ui::Show(select0, hasChosen && !isForB);
    ui::Show(select1, hasChosen && isForB);
    const bool isByVideo = offer.start == DailyOffer::Start::ByVideo;
    // The parent is switched, so whatever frames the count goes with it.
    ui::Show(ui::ParentOf(videoCount), isByVideo && ABTest::DailyChallengePKCount() != 0);
    videoCount->SetText(rt::Format("{0}/{1}", offer.videosLeft, ABTest::DailyChallengePKCount()));
    // Days count from 0. On day 4 this asks for 5 or 3; on day 0 the previous one is -1, for which
    // there are no camps, so nothing appears.
    isByVideo ? ShowNext(match.DailyChallengeProgress + 1) : ShowPrevious(match.DailyChallengeProgress - 1);
    next->Clicked.Add(this, &UI_CampPanel::OnRecord);
    previous->Clicked.Add(this, &UI_CampPanel::OnRecord);
}

void UI_CampPanel::RefreshScore() {
    const PZ::Utils::CampScores& camps = PZ::Utils::Camps();
    slider->SetValue(CampShare(camps.CampAScore, camps.CampBScore));
    campA->SetText(std::to_string(camps.CampAScore));
    campB->SetText(std::to_string(camps.CampBScore));
    // Past results may come in after the poster is shown, so this is tested again at each refresh
    // and the buttons wake up then.
    const bool hasRecord = PZ::ABTest::DailyChallengePKRecord() == 1 && !camps.PreviousPKResult.empty();
    next->SetInteractable(hasRecord);
    previous->SetInteractable(hasRecord);
}

void UI_CampPanel::ShowNext(int day) {
    const std::chrono::sys_seconds now = PZ::Utils::NetworkNow();
    const std::optional<CampSides> sides = CampSidesOf(day);
    // With exactly one day left or less there is no match tomorrow, and the button is not brought
    // up.
    if (!sides || PZ::DailyFlags::DailyChallengeEnd() - now <= std::chrono::days(1)) return;
    ui::Show(next, true);
    for (size_t camp = 0; camp < 2; ++camp) nextSides[camp]->Show((*sides)[camp]);
    // Midnight is that of the network clock's own day. At 21:30:00 there are 9000 seconds left; at
    // 00:00:00 a whole day, 86400, and never 0.
    const auto midnight = std::chrono::floor<std::chrono::days>(now) + std::chrono::days(1);
    const auto left = static_cast<int>((midnight - now).count());
    nextText->SetString("camp_next", {PZ::Utils::FormatRemainSeconds(left, true, false)});
    const bool waits =
        PZ::ABTest::DailyChallengePKRecord() == 1 && rt::Profile::NetworkNow() == rt::Profile::Network::None;
    // Exactly one of the two is on: the pair, or the sign of waiting when records are wanted but
    // there is no network.
    ui::Show(nextInfo, !waits);
    ui::Show(nextLoading, waits);
}

void UI_CampPanel::ShowPrevious(int day) {
    const PZ::Utils::CampScores& camps = PZ::Utils::Camps();
    // A score of 0 means there is no winner to show, so the scene is not even looked up.
    const std::optional<CampSides> sides = camps.PreviousScore > 0 ? CampSidesOf(day) : std::nullopt;
    if (!sides) return;
    ui::Show(previous, true);
    // The comparison serves as the index: winner 1 picks camp B, any other value camp A.
    winner->Show((*sides)[camps.PreviousWinner == 1]);
    previousText->SetString("camp_previous", {camps.PreviousScore});
}

void UI_CampPanel::OnRecord() {
    // Relies on a Win_MatchInfo above this panel, which hides behind the list of results.
    Owner().GetAbove<Win_MatchInfo>()->HideBehind(
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_PKMatchResult));
}
