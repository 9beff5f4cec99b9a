/*
 * Lays out one month as 42 cells and moves between months. InitDate and Turn set the month and
 * call Rebuild, which destroys the old cells, makes new ones and then raises OnCalendarUpdateOver.
 * References to earlier cells are of no use after that, so marks on days have to be set again from
 * that event. AdjustSpace reckons with what Rebuild has left and belongs after it.
 */
#include "game/events/daily/Calendar.h"

#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/ui/LayoutParts.h"

void CalendarDayItem::Describe(rt::Fields<CalendarDayItem>& saved) {
    saved("imgBk", &CalendarDayItem::imgBk);
    saved("imgComplete", &CalendarDayItem::imgComplete);
    saved("txt", &CalendarDayItem::txt);
    saved("btn", &CalendarDayItem::btn);
}

void CalendarDayItem::Init(std::chrono::sys_days date) {
    dateTime = date;
    // Read before SetOn has recoloured the number, since SetOn(false) goes back to this colour.
    NormalColor = txt->Color();
    txt->SetText(std::to_string(unsigned(std::chrono::year_month_day(date).day())));
    Owner().SetName("Day" + txt->Text());
}

void CalendarDayItem::CloseClickAble() {
    // Init does not run for a blank cell, so the colour set here is a mere default; with the text
    // emptied it does not show.
    SetOn(false);
    txt->SetText("");
    btn->SetInteractable(false);
}

void CalendarDayItem::SetOn(bool isOn) {
    imgBk->SetActive(isOn);
    txt->SetColor(isOn ? inks::Night.color : NormalColor);
}

void Calendar::Describe(rt::Fields<Calendar>& saved) {
    saved("btnLastYear", &Calendar::btnLastYear);   // on no template
    saved("btnNextYear", &Calendar::btnNextYear);   // on no template
    saved("btnLastMonth", &Calendar::btnLastMonth);
    saved("btnNextMonth", &Calendar::btnNextMonth);
    saved("txtYear", &Calendar::txtYear);
    saved("txtMonth", &Calendar::txtMonth);
    saved("dayContent", &Calendar::dayContent);
    saved("dayItemOrigin", &Calendar::dayItemOrigin);
}

void Calendar::Created() {
    ui::OnClick(btnLastYear, this, &Calendar::LastYear);
    ui::OnClick(btnNextYear, this, &Calendar::NextYear);
    ui::OnClick(btnLastMonth, this, &Calendar::LastMonth);
    ui::OnClick(btnNextMonth, this, &Calendar::NextMonth);
}

void Calendar::HideNavigation() {
    for (const auto& button : {btnLastYear, btnNextYear, btnLastMonth, btnNextMonth}) ui::Show(button, false);
}

void Calendar::InitDate(std::chrono::sys_days date) {
    const std::chrono::year_month_day day(date);
    now = day.year() / day.month();
    Rebuild();
}

void Calendar::Turn(int months) {
    // Carries over into the year: one month on from December 2025 is January 2026.
    now += std::chrono::months(months);
    Rebuild();
}

void Calendar::Rebuild() {
    while (dayContent->ChildCount() > 0) dayContent->Child(0).DestroyNow();
    CalendarDayItems.clear();
    txtYear->SetText(std::to_string(int(now.year())));
    txtMonth->SetString("daily_challenge_" + std::to_string(unsigned(now.month())));

    const std::chrono::sys_days monthFirstDay(now / 1), lastDay(now / std::chrono::last);
    // Sunday counts as 0, so this is the number of blank cells before the 1st. A month that begins
    // on a Wednesday has 3, and its 1st falls on cell 3.
    lastMonthEmptyDays = static_cast<int>(std::chrono::weekday(monthFirstDay).c_encoding());
    for (int cell = 0; cell < 6 * 7; ++cell) {
        CalendarDayItem& item = *dayItemOrigin->Copy(*dayContent).Get<CalendarDayItem>();
        item.Owner().SetActive(true);
        // Each cell goes to the head of its own week. Cells 0 to 6 are all put at index 0 and end
        // up as 6 to 0, cells 7 to 13 at index 7, and so on.
        if (LanguageSetting::IsRightToLeft()) item.Owner().SetSiblingIndex(cell / 7 * 7);
        const std::chrono::sys_days date = monthFirstDay + std::chrono::days(cell - lastMonthEmptyDays);
        if (date < monthFirstDay || date > lastDay) {
            item.CloseClickAble();
        } else {
            item.Init(date);
            CalendarDayItems.push_back(item);
        }
    }
    // Raised last, when listeners find the full list of days.
    OnCalendarUpdateOver.Raise();
}

void Calendar::AdjustSpace() {
    // Adding 6 rounds up to whole weeks: 30 days after 3 blanks give 39 / 7 = 5 rows, 31 after 5
    // give 6, and 28 after none give 4. The fewer the rows, the wider the gap.
    const int rows = (static_cast<int>(CalendarDayItems.size()) + lastMonthEmptyDays + 6) / 7;
    dayContent->Get<rt::GridLayout>()->spacing = {11, rows == 5 ? 33.f : rows == 4 ? 77.f : 6.f};
}
