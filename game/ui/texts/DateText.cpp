/*
 * Both functions pass year, month and day, in this order, to a named pattern; the short form gets
 * the year too, so the pattern decides what is shown.
 */
#include "game/ui/texts/DateText.h"

#include "game/ui/texts/StringLoader.h"

static std::string Written(const char* pattern, std::chrono::year_month_day date) {
    return StringLoader::Instance().GetString(
        pattern, {int(date.year()), unsigned(date.month()), unsigned(date.day())});
}

std::string DateText(std::chrono::year_month_day date) {
    return Written("date_day", date);
}

std::string DateInYearText(std::chrono::year_month_day date) {
    return Written("date_in_year", date);
}
