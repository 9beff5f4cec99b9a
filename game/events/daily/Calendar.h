#pragma once

#include <chrono>
#include <vector>

#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

/// One cell of a `Calendar`.
class CalendarDayItem : public rt::Component {
public:
    static void Describe(rt::Fields<CalendarDayItem>& saved);

    void Init(std::chrono::sys_days date);
    /// Makes it one of the blank cells around the month.
    void CloseClickAble();
    bool IsOn() const { return imgBk->IsActive(); }
    void SetOn(bool isOn);

    std::chrono::sys_days dateTime;
    rt::Color NormalColor;   // of its number while it is not chosen
    rt::Ref<rt::Object> imgComplete;
    rt::Ref<rt::Button> btn;

private:
    rt::Ref<rt::Object> imgBk;
    rt::Ref<rt::UiText> txt;
};

/// A month as six weeks that begin on Sunday. Its cells are made anew whenever the month changes.
class Calendar : public rt::Component {
public:
    static void Describe(rt::Fields<Calendar>& saved);

    void InitDate(std::chrono::sys_days date);
    void LastYear() { Turn(-12); }
    void NextYear() { Turn(12); }
    void LastMonth() { Turn(-1); }
    void NextMonth() { Turn(1); }
    /// Spreads the weeks of a short month over the room of six.
    void AdjustSpace();
    void HideNavigation();

    std::vector<rt::Ref<CalendarDayItem>> CalendarDayItems;   // without the blank ones
    rt::Callbacks<> OnCalendarUpdateOver;

private:
    void Created() override;
    void Turn(int months);
    void Rebuild();

    rt::Ref<rt::Button> btnLastYear, btnNextYear, btnLastMonth, btnNextMonth;
    rt::Ref<rt::UiText> txtYear;
    rt::Ref<StringID> txtMonth;
    rt::Ref<rt::Object> dayContent, dayItemOrigin;
    std::chrono::year_month now{};
    int lastMonthEmptyDays = 0;
};
