/*
 * Builds the list of camp matches from top to bottom: the past days that have a result, then today
 * and tomorrow. Every row goes through InitResult, which copies the template and moves listHeight
 * on, so the order of the calls is the order on screen. At the end the content is sized to the
 * rows and scrolled to its lower end.
 */
#include "game/events/camp/Win_PKMatchResult.h"

#include <algorithm>

#include "game/avatar/portrait/ProfilePic.h"
#include "game/foundation/GameTime.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/link/CampScore.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/DailyFlags.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/DateText.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/ScrollView.h"

// Day 0 is the start date itself, so day 3 is three days after it.
static std::chrono::sys_days CampDateOf(int day) {
    return PZ::DailyFlags::DailyChallengeStart() + std::chrono::days(day);
}

void Win_PKMatchResult::Describe(rt::Fields<Win_PKMatchResult>& saved) {
    saved("closeBtn", &Win_PKMatchResult::closeBtn);
    // Saved under a word that C++ reserves, hence the other name of the field.
    saved("template", &Win_PKMatchResult::rowTemplate);
    saved("scrollRect", &Win_PKMatchResult::scrollRect);
    saved("loading", &Win_PKMatchResult::loading);
    saved("hero", &Win_PKMatchResult::hero);
}

void Win_PKMatchResult::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    hero->Refresh();
    CloseOnClick(closeBtn);
    const int today = PZ::GameDataEffective::Now().DailyChallengeProgress;
    const auto& results = PZ::Utils::Camps().PreviousPKResult;
    // On day 0 there is no past to wait for. On later days empty results count as not loaded yet,
    // and no row is built.
    const bool isReady = today == 0 || !results.empty();
    ui::Show(scrollRect, isReady);
    ui::Show(loading, !isReady);
    if (!isReady) return;

    // A day without a result is skipped and leaves no gap, as the height grows only when a row is
    // made. The first of the pair is the winner, 1 for camp B; the second is the total.
    for (int day = 0; day < today; ++day)
        if (const auto result = results.find(CampDateOf(day)); result != results.end())
            AddPastDay(day, result->second.first == 1, result->second.second);
    if (const auto sides = CampSidesOf(today)) {
        rt::Object& row = InitResult(today, *sides);
        row.Find("current")->SetActive(true);
        row.Find("note")->Get<StringID>()->SetString("camp_today");
    }
    if (const auto sides = CampSidesOf(today + 1);
        sides && PZ::DailyFlags::DailyChallengeEnd() > CampDateOf(today + 1)) {
        rt::Object& row = InitResult(today + 1, *sides);
        // Tomorrow's pair stays behind the mask until the saved finish date is today's.
        const bool isShown = EasySave::GetInt(saveKey::lastDailyChallengeFinishDate, 0) == PZ::Utils::Today();
        row.Find("mask")->SetActive(!isShown);
        row.Find("clubs")->SetActive(isShown);
        row.Find("note")->Get<StringID>()->SetString(isShown ? "camp_tomorrow" : "camp_tomorrow_hidden");
    }

    rt::UiBox& content = *scrollRect->content;
    content.SetHeight(listHeight + 72);
    // The height must be set first, since it is read back here. Content of 1500 in a box of 900
    // moves up by 600, so the newest rows are in view; a list that fits stays at 0.
    content.SetAnchoredPosition({0, std::max(content.Size().y - content.ParentBox()->Size().y, 0.f)});
}

rt::Object& Win_PKMatchResult::InitResult(int day, const CampSides& sides) {
    rt::Object& row = rowTemplate->Owner().Copy(rowTemplate->Owner().Parent());
    row.SetName(rt::Format("Day{0}", day + 1));
    row.SetActive(true);
    // Placed before the height grows: with rows 120 high the first three sit 0, 120 and 240 below
    // the template's place.
    rt::UiBox::Of(row).SetAnchoredPosition(rowTemplate->AnchoredPosition() - rt::Vec2{0, listHeight});
    listHeight += rowTemplate->Size().y;
    row.Find("date")->Get<rt::UiText>()->SetText(DateInYearText(CampDateOf(day)));
    // Stands for a score not known yet; AddPastDay writes the real total over it.
    row.Find("score")->Get<rt::UiText>()->SetText("???");
    row.Find("clubs/uniform")->Get<UI_CampSign>()->Show(sides[0]);
    row.Find("clubs/uniform1")->Get<UI_CampSign>()->Show(sides[1]);
    return row;
}

void Win_PKMatchResult::AddPastDay(int day, bool hasBWon, int total) {
    const std::optional<CampSides> sides = CampSidesOf(day);
    if (!sides) return;
    rt::Object& row = InitResult(day, *sides);
    row.Find("score")->Get<rt::UiText>()->SetText(std::to_string(total));
    // Nobody played, so there is no winner: both shirts stay and no name is written.
    if (total == 0) return row.Find("note")->Get<StringID>()->SetString("camp_unplayed");
    row.Find("clubs/pk")->SetActive(false);
    // The loser's shirt goes. If B has won, that is "uniform", and the index below is 1, which
    // names B's club.
    row.Find(hasBWon ? "clubs/uniform" : "clubs/uniform1")->SetActive(false);
    ui::SetWritten(row.Find("name")->Get<rt::UiText>(),
                   PZ::GameData::GetString((*sides)[hasBWon].club->NameStr));
}
