/*
 * Shows the month's days and the ladder's steps in one window. Each calendar update runs
 * `ShowDays`, which opens the days that may be played and picks one; the cells themselves hold the
 * choice, and `ChosenDay` reads it from them. The rewards work apart from that:
 * `RefreshRewardStatus` lets only the next reached step be clicked, `Claim` pays it, and another
 * refresh moves on to the one after.
 */
#include "game/events/daily/Win_DailyChallengeCalendar.h"

#include <algorithm>

#include "game/events/daily/DailyLook.h"
#include "game/events/ladder/Ladder.h"
#include "game/foundation/GameTime.h"
#include "game/gamedata/daily/DailyChallengeSave.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/DailyFlags.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/LanguageSetting.h"

// Whole days since the start of the season: a start on the 10th gives 3 for the 13th and -2 for
// the 8th, which `ShowDays` skips.
static int ChallengeDayOf(const CalendarDayItem& cell) {
    return static_cast<int>((cell.dateTime - PZ::DailyFlags::DailyChallengeStart()).count());
}

void Win_DailyChallengeCalendar::Describe(rt::Fields<Win_DailyChallengeCalendar>& saved) {
    saved("calendar", &Win_DailyChallengeCalendar::calendar);
    saved("btnClose", &Win_DailyChallengeCalendar::btnClose);
    saved("rewardOrigin", &Win_DailyChallengeCalendar::rewardOrigin);
    saved("badge", &Win_DailyChallengeCalendar::badge);
}

void Win_DailyChallengeCalendar::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(btnClose);
    calendar->HideNavigation();
    // Added before `InitDate`, so that an update raised while the dates are set is not missed.
    calendar->OnCalendarUpdateOver.Add(this, &Win_DailyChallengeCalendar::ShowDays);
    calendar->InitDate(std::chrono::floor<std::chrono::days>(PZ::Utils::NetworkNow()));
    calendar->AdjustSpace();
    RefreshRewardStatus();
}

/// Today joins the days that can be chosen once it is won.
void Win_DailyChallengeCalendar::ShowDays() {
    const std::vector<DailyChallengeSave> results = DailyResults::ReadDailyChallengeSave();
    const bool isTodayWon = EasySave::GetInt(saveKey::lastDailyChallengeFinishDate, 0) == PZ::Utils::Today();
    // At progress 5 the days 0 to 4 are open, and a win today adds day 5. The cap keeps every
    // index inside `results`; with no results it is -1 and no cell passes the check below.
    const int open =
        std::min(PZ::ABTest::DailyChallengeProgress() + isTodayWon, static_cast<int>(results.size()) - 1);
    bool hasChoice = false;
    for (const rt::Ref<CalendarDayItem>& cell : calendar->CalendarDayItems) {
        const int day = ChallengeDayOf(*cell);
        if (day < 0 || day >= open) continue;
        const bool isFinished = results[static_cast<size_t>(day)].Finished;
        // The lambda copies the reference to the cell, as the loop variable is gone by the time of
        // the click.
        cell->btn->Clicked.Add({this, [this, cell] { Choose(*cell); }});
        ui::Show(cell->imgComplete, isFinished);
        cell->NormalColor = isFinished ? inks::Pitch.shade : inks::Night.color;
        // Picks the first unfinished day in the order of the cells, or the last open one if those
        // before it are finished. With days 0 to 3 open and 0 and 1 finished, day 2 is picked.
        cell->SetOn(!hasChoice && (!isFinished || day == open - 1));
        hasChoice |= cell->IsOn();
    }
}

// Switching the other cells off in the same loop keeps the choice single, on which `ChosenDay`
// relies.
void Win_DailyChallengeCalendar::Choose(const CalendarDayItem& chosen) {
    for (const rt::Ref<CalendarDayItem>& cell : calendar->CalendarDayItems)
        cell->SetOn(cell.Get() == &chosen);
}

std::optional<int> Win_DailyChallengeCalendar::ChosenDay() const {
    for (const rt::Ref<CalendarDayItem>& cell : calendar->CalendarDayItems)
        if (cell->IsOn()) return ChallengeDayOf(*cell);
    return std::nullopt;
}

void Win_DailyChallengeCalendar::RefreshRewardStatus() {
    const Ladder ladder = Ladder::Daily();
    const BonusLadder steps = ladder.Steps();
    const Ladder::Count next = ladder.NextCount();
    for (size_t place = 0; place < steps.size(); ++place) {
        // Buttons are made on the first refresh and used again later. Adding `Claim` only here
        // keeps one click from paying twice after several refreshes.
        if (place == rewards.size()) {
            rewards.push_back(rewardOrigin->Copy(rewardOrigin->Parent()).Get<rt::Button>());
            rewards.back()->Clicked.Add(this, &Win_DailyChallengeCalendar::Claim);
            // Puts each new button at the front of its row of four, which turns the row around:
            // places 0 to 3 go to sibling index 1, places 4 to 7 to index 5.
            if (LanguageSetting::IsRightToLeft())
                rewards.back()->Owner().SetSiblingIndex(static_cast<int>(place) / 4 * 4 + 1);
        }
        const DailyChallengeBonus& step = steps[place];
        // A step is recognised by the coins it needs, so these must differ from step to step.
        const bool isClaimable = next.reaches && step.Progress == next.step.Progress;
        rt::Object& reward = rewards[place]->Owner();
        reward.SetName(rt::Format("Step{0}", place + 1));
        reward.SetActive(true);
        rewards[place]->SetInteractable(isClaimable);
        reward.Find("Claim")->SetActive(isClaimable);
        reward.Find("Coins")->Get<rt::UiText>()->SetText(std::to_string(step.Progress));
        rt::UiImage& image = *reward.Find("bonus")->Get<rt::UiImage>();
        DailyLook::ShowReward(image, step, false);
        // Has to follow `ShowReward`, whose picture it replaces.
        if (!step.IsBadge() && ladder.Collected() >= step.Progress)
            image.SetSprite(Ladder::Sprite("challenge_bag_opened"));
    }
}

// Is not told which button was clicked and needs no telling, since only the next step's can be.
// One click pays one step.
void Win_DailyChallengeCalendar::Claim() {
    const Ladder ladder = Ladder::Daily();
    const Ladder::Count count = ladder.NextCount();
    if (!count.reaches) return;
    if (count.step.IsBadge()) {
        ladder.GrantBadge(count);
        badge->Show(Ladder::BadgeSprite(count.step.RewardId(), false), "badge_won", {});
        return RefreshRewardStatus();
    }
    if (ladder.GrantCards(count)) {
        badge->Show(Ladder::CardSprite(count.step), "cards_won", {});
        return RefreshRewardStatus();
    }
    for (const auto& reward : rewards) reward->SetInteractable(false);   // its screen takes some frames
    // The refresh in the callback is what makes a button clickable again after the chest.
    ladder.OpenChest(Owner(), [this] { RefreshRewardStatus(); });
}
