#pragma once

#include <optional>

#include "game/events/daily/Calendar.h"
#include "game/events/ladder/UI_BadgePopup.h"
#include "game/foundation/windows/WindowBase.h"

/// This month's days of the daily challenge, to choose one that is past, and below them the ladder's steps,
/// to claim them one by one. No screen leads here while `DailyChallengeNoCalendar` holds.
class Win_DailyChallengeCalendar : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_DailyChallengeCalendar>& saved);
    void OnOpen(const std::any& parameter) override;

    /// Index of its scene; none while no day is past.
    std::optional<int> ChosenDay() const;
    void RefreshRewardStatus();

private:
    void ShowDays();
    void Choose(const CalendarDayItem& chosen);
    void Claim();

    rt::Ref<Calendar> calendar;
    rt::Ref<rt::Button> btnClose;
    rt::Ref<rt::Object> rewardOrigin;
    rt::Ref<UI_BadgePopup> badge;
    std::vector<rt::Ref<rt::Button>> rewards;   // one for each step
};
