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

/// The same for a text that runs from the left: each stretch of Arabic in it is turned for itself, as a name
/// among English words. What is in display form already stays.
std::string TurnArabicWords(std::string_view text);

/// What somebody types, as a label wants it. It runs from where its first letter does.
struct TypedText {
    std::string shown;
    size_t caret = 0;   // bytes of `shown` that stand left of it
};
TypedText ShowTyped(std::string_view typed, size_t caret);

/// Turns a text in display form back, so that it can become a part of another one. Others stay as they are.
std::string ToReadingOrder(std::string_view text);

}   // namespace rt
