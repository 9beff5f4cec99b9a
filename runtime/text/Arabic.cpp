#include "runtime/text/Arabic.h"

#include <fribidi.h>

#include <vector>

#include "runtime/core/Text.h"

namespace rt {
namespace {

std::u32string LineToDisplayForm(std::u32string line) {
    const auto length = static_cast<FriBidiStrIndex>(line.size());
    if (length == 0) return line;
    std::vector<FriBidiChar> letters(line.begin(), line.end());
    std::vector<FriBidiCharType> types(line.size());
    std::vector<FriBidiBracketType> brackets(line.size());
    std::vector<FriBidiLevel> levels(line.size());
    std::vector<FriBidiArabicProp> joining(line.size());
    fribidi_get_bidi_types(letters.data(), length, types.data());
    fribidi_get_bracket_types(letters.data(), length, types.data(), brackets.data());
    FriBidiParType direction = FRIBIDI_PAR_RTL;
    if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction,
                                             levels.data()))
        return line;

    constexpr FriBidiFlags flags = FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC;
    fribidi_get_joining_types(letters.data(), length, joining.data());
    fribidi_join_arabic(types.data(), length, levels.data(), joining.data());
    fribidi_shape(flags, levels.data(), length, joining.data(), letters.data());
    if (!fribidi_reorder_line(flags, types.data(), length, 0, direction, levels.data(), letters.data(),
                              nullptr))
        return line;

    std::u32string shown;
    for (const FriBidiChar letter : letters)
        if (letter != FRIBIDI_CHAR_FILL) shown += static_cast<char32_t>(letter);   // left over from ligatures
    return shown;
}

}   // namespace

std::string ToDisplayForm(std::string_view text) {
    std::string shown;
    for (size_t start = 0;;) {
        const size_t end = text.find('\n', start);
        shown += ToUtf8(LineToDisplayForm(ToCodepoints(text.substr(start, end - start))));
        if (end == std::string_view::npos) return shown;
        shown += '\n';
        start = end + 1;
    }
}

}   // namespace rt
