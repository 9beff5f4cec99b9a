#pragma once

#include <chrono>
#include <string>

/// A date as the player's language writes it: "2026/06/01".
std::string DateText(std::chrono::year_month_day date);
/// One of this year: "6/1".
std::string DateInYearText(std::chrono::year_month_day date);
