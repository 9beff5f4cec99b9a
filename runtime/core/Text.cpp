/*
 * Converts, measures, cuts and cleans UTF-8 text, and writes dates by a pattern. Most of the
 * Unicode work runs through `EachCodepoint`, which decodes one character at a time and hands on
 * U+FFFD for broken bytes, and through `Append`, which encodes one back. Lengths are counted in
 * UTF-16 units while the text stays in bytes, so a character from U+10000 on counts as two. Upper
 * and lower case take a detour through ICU strings; trimming, splitting and replacing work on
 * plain bytes.
 */
#include "runtime/core/Text.h"

#include <unicode/locid.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <chrono>

#include "runtime/core/Clock.h"
#include "runtime/core/Format.h"

namespace {

constexpr char32_t replacement = 0xFFFD;

/// Calls `take(codepoint)` for every character; broken bytes give U+FFFD.
template <class Take>
void EachCodepoint(std::string_view text, Take take) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    const auto length = static_cast<int32_t>(text.size());
    for (int32_t place = 0; place < length;) {
        UChar32 letter;
        U8_NEXT(bytes, place, length, letter);
        // `U8_NEXT` has already moved `place` on, so `take` gets the offset just behind its
        // character; `CutText` cuts there. Returning false ends the walk.
        if (!take(letter < 0 ? replacement : static_cast<char32_t>(letter), place)) return;
    }
}

void Append(std::string& text, char32_t letter) {
    // `U8_APPEND_UNSAFE` checks nothing, so halves of pairs and numbers beyond Unicode must be
    // replaced before it. What is left needs at most the four bytes below.
    if (letter > 0x10FFFF || (letter >= 0xD800 && letter < 0xE000)) letter = replacement;
    char bytes[4];
    int32_t length = 0;
    U8_APPEND_UNSAFE(reinterpret_cast<uint8_t*>(bytes), length, static_cast<UChar32>(letter));
    text.append(bytes, static_cast<size_t>(length));
}

std::string FromIcu(const icu::UnicodeString& text) {
    std::string result;
    text.toUTF8String(result);
    return result;
}

icu::UnicodeString ToIcu(std::string_view text) {
    return icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<int32_t>(text.size())));
}

}   // namespace

namespace rt {

bool IsValidUtf8(std::string_view text) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    const auto length = static_cast<int32_t>(text.size());
    for (int32_t place = 0; place < length;) {
        UChar32 letter;
        U8_NEXT(bytes, place, length, letter);
        if (letter < 0) return false;
    }
    return true;
}

std::string ValidUtf8(std::string_view text) {
    if (IsValidUtf8(text)) return std::string(text);
    // Decoding puts U+FFFD in place of what is broken, and encoding then writes it as three
    // ordinary bytes, so the result can be longer than the input.
    return ToUtf8(ToCodepoints(text));
}

std::u32string ToCodepoints(std::string_view text) {
    std::u32string letters;
    letters.reserve(text.size());
    EachCodepoint(text, [&](char32_t letter, int) {
        letters += letter;
        return true;
    });
    return letters;
}

std::string ToUtf8(std::u32string_view letters) {
    std::string text;
    text.reserve(letters.size());
    for (const char32_t letter : letters) Append(text, letter);
    return text;
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    EachCodepoint(text, [&](char32_t letter, int) {
        if (letter >= 0x10000) {
            // 0xD7C0 is 0xD800 less 0x40, which takes off the 0x10000 in the same step. U+1F600:
            // 0x1F600 >> 10 is 0x7D, giving 0xD83D; its low ten bits are 0x200, giving 0xDE00.
            units += static_cast<char16_t>(0xD7C0 + (letter >> 10));
            units += static_cast<char16_t>(0xDC00 + (letter & 0x3FF));
        } else {
            units += static_cast<char16_t>(letter);
        }
        return true;
    });
    return units;
}

std::string ToUtf8(std::u16string_view units) {
    std::string text;
    text.reserve(units.size());
    for (size_t place = 0; place < units.size(); ++place) {
        const char32_t unit = units[place];
        // A first half counts only with a second half right behind it. Any half left alone goes to
        // `Append` as it is and becomes U+FFFD there.
        const bool pair = unit >= 0xD800 && unit < 0xDC00 && place + 1 < units.size() &&
                          units[place + 1] >= 0xDC00 && units[place + 1] < 0xE000;
        // The way back: 0xD83D and 0xDE00 give (0x7D << 10) + 0x200 = 0x1F600. The increment skips
        // the second half, which is used up.
        Append(text, pair ? ((unit - 0xD7C0) << 10) + (units[++place] - 0xDC00u) : unit);
    }
    return text;
}

int TextLength(std::string_view text) {
    int units = 0;
    EachCodepoint(text, [&](char32_t letter, int) {
        units += letter >= 0x10000 ? 2 : 1;
        return true;
    });
    return units;
}

// `bytes` keeps the end of the last character that fitted. With a limit of 1, a text that begins
// with a pair gives an empty result, as does any limit of 0 or less.
std::string CutText(std::string_view text, int limit) {
    int units = 0;
    size_t bytes = 0;
    EachCodepoint(text, [&](char32_t letter, int end) {
        units += letter >= 0x10000 ? 2 : 1;
        if (units > limit) return false;
        bytes = static_cast<size_t>(end);
        return true;
    });
    return std::string(text.substr(0, bytes));
}

std::string CleanText(std::string_view typed, int units) {
    std::string clean;
    EachCodepoint(typed, [&](char32_t letter, int32_t) {
        const auto code = static_cast<UChar32>(letter);
        const bool breaksLine = u_isISOControl(code) || code == 0x2028 || code == 0x2029;
        // Dropped characters leave no blank behind: "a", a line break and "b" become "ab".
        if (!breaksLine && !u_hasBinaryProperty(code, UCHAR_BIDI_CONTROL)) Append(clean, letter);
        return true;
    });
    // Cut after the dropping, so that what is dropped uses up none of the limit; the test for
    // something visible comes last, because the cut may have taken the only letter that shows.
    clean = CutText(clean, units);
    bool shows = false;
    EachCodepoint(clean, [&](char32_t letter, int32_t) {
        constexpr char32_t emptyBraille = 0x2800;
        const auto code = static_cast<UChar32>(letter);
        shows = !u_isUWhiteSpace(code) && !u_hasBinaryProperty(code, UCHAR_DEFAULT_IGNORABLE_CODE_POINT) &&
                letter != emptyBraille;
        // One visible character is enough, so the walk stops there. Blanks around it stay; this
        // does not trim.
        return !shows;
    });
    return shows ? clean : "";
}

std::string ToUpper(std::string_view text) {
    // The root locale keeps the result the same on each device: "i" becomes "I" under Turkish
    // settings too. The length may change, as "ß" becomes "SS".
    return FromIcu(ToIcu(text).toUpper(icu::Locale::getRoot()));
}

std::string ToLower(std::string_view text) {
    return FromIcu(ToIcu(text).toLower(icu::Locale::getRoot()));
}

std::string_view Trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n\v\f";
    const size_t begin = text.find_first_not_of(blanks);
    if (begin == std::string_view::npos) return {};
    // The result is a view into the caller's text and lives no longer than that.
    return text.substr(begin, text.find_last_not_of(blanks) - begin + 1);
}

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (;;) {
        const size_t end = text.find(separator);
        // Without another separator `end` is npos and the whole rest is taken. "a,,b" gives "a",
        // "" and "b"; a separator at the end gives a last empty part.
        parts.emplace_back(text.substr(0, end));
        if (end == std::string_view::npos) return parts;
        text.remove_prefix(end + 1);
    }
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
    std::string result;
    for (;;) {
        // An empty `from` would be found at place 0 for ever without using up any text, so it
        // counts as not found. What was put in is not searched again: replacing "a" by "aa" ends.
        const size_t found = from.empty() ? std::string_view::npos : text.find(from);
        result += text.substr(0, found);
        if (found == std::string_view::npos) return result;
        result += to;
        text.remove_prefix(found + from.size());
    }
}

std::string FormatDate(std::string_view pattern, int64_t seconds) {
    constexpr const char* months[] = {"January", "February", "March",     "April",   "May",      "June",
                                      "July",    "August",   "September", "October", "November", "December"};
    const std::chrono::sys_seconds moment{std::chrono::seconds(seconds)};
    // Rounds down, also before 1970, so the seconds of the day are never negative: -1 gives
    // 23:59:59 on 31 December 1969.
    const auto midnight = std::chrono::floor<std::chrono::days>(moment);
    const std::chrono::year_month_day date(midnight);
    const int year = static_cast<int>(date.year());
    const int month = static_cast<int>(unsigned(date.month())), day = static_cast<int>(unsigned(date.day()));
    const int second = static_cast<int>((moment - midnight).count()), hour = second / 3600;

    std::string text;
    for (size_t place = 0; place < pattern.size();) {
        const char letter = pattern[place];
        // A run of the same letter is one field and its length picks the form. At the end of the
        // pattern the search gives npos, hence the minimum.
        const size_t end = std::min(pattern.find_first_not_of(letter, place), pattern.size());
        const size_t count = end - place;
        const auto number = [&](int64_t value) { text += Format(count > 1 ? "{0:D2}" : "{0}", value); };
        switch (letter) {
            case 'y':
                text += count > 2 ? Format("{0:D4}", year) : Format("{0:D2}", year % 100);
                break;
            case 'M':
                if (count == 4)
                    text += months[month - 1];
                else if (count == 3)
                    text += std::string_view(months[month - 1]).substr(0, 3);
                else
                    number(month);
                break;
            case 'd':
                number(day);
                break;
            case 'H':
                number(hour);
                break;
            case 'h':
                // Hour 0 gives 11 % 12 + 1 = 12, hour 12 gives 23 % 12 + 1 = 12, and hour 13 gives
                // 24 % 12 + 1 = 1.
                number((hour + 11) % 12 + 1);
                break;
            case 'm':
                number(second / 60 % 60);
                break;
            case 's':
                number(second % 60);
                break;
            default:
                text += pattern.substr(place, count);
        }
        place = end;
    }
    return text;
}

}   // namespace rt
