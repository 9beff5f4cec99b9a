/*
 * Rewrites Arabic text so that drawing its characters in stored order shows it rightly, and turns
 * such text back. A text is handled line by line: the colour tags are taken off, FriBidi finds
 * levels, joining and order, and the tags return by the place each letter came from. Whole texts,
 * single stretches inside a text from the left, and typed text with its caret share this path.
 * Plain and joined letters lie in separate ranges of codepoints, which tells a text still to be
 * turned from one already turned.
 */
#include "runtime/text/Arabic.h"

#include <fribidi.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <numeric>
#include <vector>

#include "runtime/core/Text.h"

namespace rt {
namespace {

constexpr FriBidiChar blank = ' ', noBreak = 0xA0;
constexpr char32_t caretMark = 0x2063;   // has no width, and stays with the letter before it
constexpr std::u32string_view colorOpen = U"<color=#", colorClose = U"</color>";

/// A line without its colour tags.
struct TaggedLine {
    std::vector<FriBidiChar> letters;
    // These are views into the line given to the constructor, which must outlive them.
    std::vector<std::u32string_view> tags;   // of each letter; empty: none

    explicit TaggedLine(std::u32string_view rest) {
        for (std::u32string_view tag; !rest.empty();) {
            if (rest.starts_with(colorClose)) {
                tag = {};
                rest.remove_prefix(colorClose.size());
            } else if (rest.starts_with(colorOpen) && rest.find(U'>') != rest.npos) {
                // Tags do not nest: a new one replaces the last, and a closing tag leaves none. An
                // opening without its ">" is kept as ordinary letters.
                tag = rest.substr(0, rest.find(U'>') + 1);
                rest.remove_prefix(tag.size());
            } else {
                letters.push_back(rest[0]);
                tags.push_back(tag);
                rest.remove_prefix(1);
            }
        }
    }
};

// With joins it goes from reading order to display order and joins the letters; without, it
// reorders a displayed line back and leaves the letter shapes alone. If FriBidi fails, the line
// comes back unchanged.
std::u32string TurnLine(const std::u32string& line, bool joins) {
    auto [letters, tags] = TaggedLine(line);
    const auto length = static_cast<FriBidiStrIndex>(letters.size());
    if (length == 0) return line;
    std::vector<FriBidiCharType> types(letters.size());
    std::vector<FriBidiBracketType> brackets(letters.size());
    std::vector<FriBidiLevel> levels(letters.size());
    std::vector<FriBidiArabicProp> joining(letters.size());
    std::vector<FriBidiStrIndex> cameFrom(letters.size());
    // FriBidi moves these numbers along with the letters, so that afterwards each place still
    // knows the index of its tag.
    std::iota(cameFrom.begin(), cameFrom.end(), 0);
    fribidi_get_bidi_types(letters.data(), length, types.data());
    fribidi_get_bracket_types(letters.data(), length, types.data(), brackets.data());
    FriBidiParType direction = FRIBIDI_PAR_RTL;
    if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction,
                                             levels.data()))
        return line;

    // Lines are broken after the turn: of "Harwick Town" the upper one would get "Town".
    for (size_t place = 0; place < letters.size(); ++place)
        if (levels[place] % 2 == 0 && letters[place] == (joins ? blank : noBreak))
            letters[place] = joins ? noBreak : blank;

    const FriBidiFlags flags = FRIBIDI_FLAGS_DEFAULT | (joins ? FRIBIDI_FLAGS_ARABIC : 0);
    fribidi_get_joining_types(letters.data(), length, joining.data());
    fribidi_join_arabic(types.data(), length, levels.data(), joining.data());
    fribidi_shape(flags, levels.data(), length, joining.data(), letters.data());
    if (!fribidi_reorder_line(flags, types.data(), length, 0, direction, levels.data(), letters.data(),
                              cameFrom.data()))
        return line;

    std::u32string shown;
    std::u32string_view open;
    for (size_t place = 0; place < letters.size(); ++place) {
        if (letters[place] == FRIBIDI_CHAR_FILL || letters[place] == FRIBIDI_CHAR_LRM)
            continue;   // left over from ligatures; has done its work
        // A coloured stretch may be torn apart by the reordering, so tags are written anew
        // wherever the colour changes from one shown letter to the next. The old one is closed
        // first, as they cannot nest.
        if (const auto tag = tags[cameFrom[place]]; tag != open) {
            if (!open.empty()) shown += colorClose;
            shown += open = tag;
        }
        shown += static_cast<char32_t>(letters[place]);
    }
    if (!open.empty()) shown += colorClose;
    return shown;
}

std::string TurnLines(std::string_view text, bool joins) {
    std::string shown;
    for (size_t start = 0;;) {
        const size_t end = text.find('\n', start);
        // In the last line end is npos; the count is then larger than what is left, and substr
        // stops at the end of the text.
        shown += ToUtf8(TurnLine(ToCodepoints(text.substr(start, end - start)), joins));
        if (end == std::string_view::npos) return shown;
        shown += '\n';
        start = end + 1;
    }
}

bool IsJoinedLetter(char32_t letter) {
    return (letter >= 0xFB50 && letter <= 0xFDFF) || (letter >= 0xFE70 && letter <= 0xFEFC);
}

bool IsPlainArabicLetter(char32_t letter) {
    return letter >= 0x0620 && letter <= 0x06D3;
}

}   // namespace

bool IsArabicLetter(char32_t letter) {
    return IsPlainArabicLetter(letter) || IsJoinedLetter(letter);
}

// Joined letters count here too, so a text in display form would be turned a second time. Bring it
// back with ToReadingOrder first.
std::string ToDisplayForm(std::string_view text) {
    return std::ranges::any_of(ToCodepoints(text), IsArabicLetter) ? TurnLines(text, true)
                                                                   : std::string(text);
}

std::string TurnArabicWords(std::string_view text) {
    const std::u32string letters = ToCodepoints(text);
    if (std::ranges::none_of(letters, IsPlainArabicLetter)) return std::string(text);
    const auto belongs = [](char32_t letter) { return IsPlainArabicLetter(letter) || letter == caretMark; };
    constexpr std::u32string_view between = U" -'\u200C";   // the words of a name
    std::u32string shown;
    for (size_t at = 0; at < letters.size();) {
        // Stands behind the last Arabic letter or caret mark. Blanks and hyphens are only passed
        // over, and belong to the stretch if another such letter follows. With X and Y for Arabic
        // letters, "Hi X Y to" gives the stretch from 3 to 6, and the blank behind Y stays
        // outside.
        size_t end = at;
        for (size_t next = at; next < letters.size(); ++next)
            if (belongs(letters[next]))
                end = next + 1;
            else if (end == at || between.find(letters[next]) == between.npos)
                break;
        if (end == at) {
            shown += letters[at++];
            continue;
        }
        std::u32string words = TurnLine(letters.substr(at, end - at), true);
        std::ranges::replace(words, char32_t(blank),
                             char32_t(noBreak));   // the upper line would get the last
        shown += words;
        at = end;
    }
    return ToUtf8(shown);
}

// The caret travels through the turn as a mark inside the text. It is counted in bytes and must
// stand between whole UTF-8 characters, or the mark would split one.
TypedText ShowTyped(std::string_view typed, size_t caret) {
    const std::u32string letters = ToCodepoints(typed);
    const auto first =
        std::ranges::find_if(letters, [](char32_t letter) { return u_isalpha(UChar32(letter)); });
    const std::string mark = ToUtf8(std::u32string(1, caretMark));
    std::string marked(typed);
    marked.insert(std::min(caret, marked.size()), mark);
    // Digits and signs in front do not decide the direction, only the first letter does. A text
    // without letters is treated as one from the left.
    std::string shown =
        first != letters.end() && IsArabicLetter(*first) ? ToDisplayForm(marked) : TurnArabicWords(marked);
    // Taking the mark out moves only what stands behind it, so its place is the caret's.
    caret = shown.find(mark);
    return {shown.erase(caret, mark.size()), caret};
}

std::string ToReadingOrder(std::string_view text) {
    return std::ranges::any_of(ToCodepoints(text), IsJoinedLetter) ? TurnLines(text, false)
                                                                   : std::string(text);
}

}   // namespace rt
