#pragma once

#include <string>
#include <string_view>

namespace rt {

/// Plain or joined. Only a text that has one is ever turned.
bool IsArabicLetter(char32_t letter);

/// Arabic and Persian as labels want them: letters joined, each line from right to left, so that drawing the
/// characters in stored order gives the right picture. Other scripts inside keep their direction, colour tags
/// stay with their letters, and a text without Arabic stays as it is.
std::string ToDisplayForm(std::string_view text);

/// Turns a text in display form back, so that it can become a part of another one. Others stay as they are.
std::string ToReadingOrder(std::string_view text);

}   // namespace rt
