/*
 * Matches a system's tag, in lower case, against the tags of the languages in table order; a typed
 * tag passes through the same match and is returned as typed or refused with the list.
 */
#include "game/ui/texts/LanguageTag.h"

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"

std::optional<LanguageSetting::eLanguage> LanguageOfTag(std::string_view wished) {
    const std::string tag = rt::ToLower(wished);
    const auto code = [](const std::string& whole) { return whole.substr(0, whole.find('-')); };
    const std::string exact = tag == "zh-tw"                     ? "zh-hant"
                              : tag == "zh-hk" || tag == "zh-mo" ? "zh-hant-hk"
                                                                 : tag;
    // A match on the language code alone counts while nothing is found, but an exact or prefix
    // match replaces an earlier find. "en-GB" first takes `EN` by its prefix, then `EN_GB`;
    // "zh-SG" shares just "zh" and stays with the first Chinese row, "zh-Hans".
    std::optional<LanguageSetting::eLanguage> found;
    for (int language = 0; language < LanguageSetting::TOTAL_COUNT; ++language) {
        const std::string known = rt::ToLower(LanguageSetting::Tag(LanguageSetting::eLanguage(language)));
        if (exact == known || exact.starts_with(known + "-") ||
            (!found && code(known) == code(tag)))   // the longest comes last
            found = LanguageSetting::eLanguage(language);
    }
    return found;
}

std::string ReadLanguageTag(const std::string& typed) {
    if (LanguageOfTag(typed)) return typed;
    std::string all;
    for (int language = 0; language < LanguageSetting::TOTAL_COUNT; ++language)
        all += std::string(" ") + LanguageSetting::Tag(LanguageSetting::eLanguage(language));
    throw rt::Error(typed + " is no language of the game:" + all);
}
