// Sorts names and keys with ICU collators, and searches and replaces with patterns compiled by
// PCRE2. The two collators are one static value, made at first use; `SetSortLanguage` swaps only
// the one for names. A `Regex` owns its compiled pattern, and each search repairs its text first,
// so that PCRE2 sees valid UTF-8. PCRE2 needs the unit width defined before its header, or the
// plain function names are missing.
#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>
#include <unicode/coll.h>

#include <memory>
#include <mutex>
#include <utility>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace {

std::unique_ptr<icu::Collator> MakeCollator(const icu::Locale& locale,
                                            icu::Collator::ECollationStrength strength) {
    UErrorCode error = U_ZERO_ERROR;
    std::unique_ptr<icu::Collator> collator(icu::Collator::createInstance(locale, error));
    if (U_FAILURE(error)) throw rt::Error(rt::Format("no sorting rules: {0}", u_errorName(error)));
    collator->setStrength(strength);
    return collator;
}

struct Collators {
    // Secondary strength tells accents apart but not case; tertiary, for the keys, lets case
    // decide when all else is equal.
    std::unique_ptr<icu::Collator> names = MakeCollator(icu::Locale::getDefault(), icu::Collator::SECONDARY);
    std::unique_ptr<icu::Collator> keys = MakeCollator(icu::Locale::getRoot(), icu::Collator::TERTIARY);
};
rt::Static<Collators> collators;

int Compare(const icu::Collator& collator, std::string_view a, std::string_view b) {
    const auto piece = [](std::string_view text) {
        return icu::StringPiece(text.data(), static_cast<int32_t>(text.size()));
    };
    UErrorCode error = U_ZERO_ERROR;
    return collator.compareUTF8(piece(a), piece(b), error);
}

struct MatchDeleter {
    void operator()(pcre2_match_data* data) const { pcre2_match_data_free(data); }
};

}   // namespace

namespace rt {

void SetSortLanguage(std::string_view tag) {
    UErrorCode error = U_ZERO_ERROR;
    const std::string text(tag);
    icu::Locale locale = icu::Locale::forLanguageTag(text, error);
    int32_t known = 0;
    const icu::Locale* all = icu::Collator::getAvailableLocales(known);
    bool found = false;
    // ICU makes a collator for a language it does not know, too, without failing, so the list has
    // to be searched. Only the language is compared: "zh-Hans" is found through any entry with
    // "zh".
    for (int32_t place = 0; place < known && !found; ++place)
        found = std::string_view(all[place].getLanguage()) == locale.getLanguage();
    if (U_FAILURE(error) || text.empty() || !found) locale = icu::Locale::getDefault();
    collators->names = MakeCollator(locale, icu::Collator::SECONDARY);
}

int CompareNames(std::string_view a, std::string_view b) {
    return Compare(*collators->names, a, b);
}

int CompareKeys(std::string_view a, std::string_view b) {
    return Compare(*collators->keys, a, b);
}

Regex::Regex(std::string_view pattern) {
    int error = 0;
    PCRE2_SIZE place = 0;
    // `PCRE2_UCP` makes `\b` and `\W` go by Unicode letters instead of ASCII. On failure `code` is
    // null, so the throw below leaves nothing to free.
    code = pcre2_compile(reinterpret_cast<PCRE2_SPTR>(pattern.data()), pattern.size(),
                         PCRE2_UTF | PCRE2_UCP | PCRE2_CASELESS, &error, &place, nullptr);
    if (code) return;
    char why[256] = {};
    pcre2_get_error_message(error, reinterpret_cast<PCRE2_UCHAR*>(why), sizeof why);
    throw Error(Format("pattern \"{0}\", place {1}: {2}", pattern, place, why));
}

Regex::Regex(Regex&& other) noexcept : code(std::exchange(other.code, nullptr)) {}

Regex& Regex::operator=(Regex&& other) noexcept {
    // The old pattern passes to `other`, whose destructor frees it.
    std::swap(code, other.code);
    return *this;
}

Regex::~Regex() {
    pcre2_code_free(static_cast<pcre2_code*>(code));
}

std::vector<Regex::Match> Regex::All(std::string_view given) const {
    std::vector<Match> found;
    const std::string text = ValidUtf8(given);
    const auto* compiled = static_cast<const pcre2_code*>(code);
    const std::unique_ptr<pcre2_match_data, MatchDeleter> data(
        pcre2_match_data_create_from_pattern(compiled, nullptr));
    for (size_t from = 0; from <= text.size();) {
        const int groups = pcre2_match(compiled, reinterpret_cast<PCRE2_SPTR>(text.data()), text.size(), from,
                                       0, data.get(), nullptr);
        // `groups` is the highest group that matched, plus one; group 0 is the whole match.
        // Negative means no match or an error, and either ends the search with what was found so
        // far.
        if (groups <= 0) break;
        const PCRE2_SIZE* ends = pcre2_get_ovector_pointer(data.get());
        Match match{ends[0], ends[1], {}};
        for (int group = 0; group < groups; ++group) {
            const size_t begin = ends[2 * group], end = ends[2 * group + 1];
            // A group that took no part gives an empty string, but those behind the last that did
            // are not in the list at all.
            match.groups.push_back(begin == PCRE2_UNSET ? std::string() : text.substr(begin, end - begin));
        }
        // After an empty match the search must move on, or it would find the same one for ever.
        // "b*" on "abc" gives four matches: empty at 0, "b" at 1, empty at 2 and at 3.
        from = match.end > match.begin ? match.end : match.end + 1;
        while (from < text.size() && (text[from] & 0xC0) == 0x80) ++from;   // never inside a letter
        found.push_back(std::move(match));
    }
    return found;
}

bool Regex::Matches(std::string_view given) const {
    const std::string text = ValidUtf8(given);
    const auto* compiled = static_cast<const pcre2_code*>(code);
    // Room for the whole match only. A pattern with groups then returns 0, which is a match too,
    // hence the `>= 0` below.
    const std::unique_ptr<pcre2_match_data, MatchDeleter> data(pcre2_match_data_create(1, nullptr));
    return pcre2_match(compiled, reinterpret_cast<PCRE2_SPTR>(text.data()), text.size(), 0, 0, data.get(),
                       nullptr) >= 0;
}

std::string Regex::Replace(std::string_view given, std::string_view with) const {
    // Repaired here so that the offsets from `All` fit this copy; repairing it again in there
    // changes nothing.
    const std::string text = ValidUtf8(given);
    std::string result;
    size_t done = 0;
    for (const Match& match : All(text)) {
        // `with` goes in as it stands; group references in it are not expanded.
        result.append(text, done, match.begin - done).append(with);
        done = match.end;
    }
    return result.append(text, done);
}

}   // namespace rt
