#include "tools/contentc/tables/Texts.h"

#include <unicode/uldnames.h>

#include <memory>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"

namespace content {
namespace {

// In the order of the columns of every text table.
constexpr const char* languages[Texts::LanguageCount] = {
    "en", "fr", "it", "de", "es", "ja", "pt",    "ru", "zh_Hans", "zh_Hant_TW", "zh_Hant_HK", "ko",
    "ar", "nl", "tr", "id", "th", "vi", "en_GB", "fa", "pl",      "sv",         "hi"};

std::string CountryName(const std::string& iso, const char* language) {
    UErrorCode error = U_ZERO_ERROR;
    UDisplayContext shortForm[] = {UDISPCTX_LENGTH_SHORT};   // "Hong Kong", not its full title
    const std::unique_ptr<ULocaleDisplayNames, decltype(&uldn_close)> names(
        uldn_openForContext(language, shortForm, 1, &error), uldn_close);
    char16_t name[200];
    const int length = uldn_regionDisplayName(names.get(), iso.c_str(), name, 200, &error);
    if (U_FAILURE(error)) throw rt::Error("No name for country " + iso + " in " + language);
    return rt::ToUtf8(std::u16string_view(name, length));
}

}   // namespace

void Texts::Add(const std::string& id, const std::string& english) {
    Add(id, std::vector<std::string>(LanguageCount, english));
    ++untranslated;
}

void Texts::Add(const std::string& id, std::vector<std::string> all) {
    if (all.size() != LanguageCount) throw rt::DataError(id, "needs a text for each of the 23 languages");
    if (!texts.emplace(id, std::move(all)).second) throw rt::DataError(id, "two texts with this id");
}

void Texts::AddNations(const World& world) {
    for (const Nation& nation : world.nations) {
        std::vector<std::string> names;
        if (const auto written = world.writtenNames.find(nation.id); written != world.writtenNames.end())
            names = written->second;
        else
            for (const char* language : languages) names.push_back(CountryName(nation.iso, language));
        Add(nation.team->nameId, names);
        Add(nation.team->nameId + "_Women", std::move(names));
    }
}

CsvText Texts::Table() const {
    CsvText table("gamedata/B/strings.csv",
                  "id,EN,FR,IT,DE,ES,JA,PT,RU,ZH_CN,ZH_TW,ZH_HK,KO,AR,NL,TR,ID,TH,VI,EN_GB,FA,PL,SV,HI");
    for (const auto& [id, all] : texts) {
        table.Start();
        table.Add(id);
        table.AddAll(all);
        table.End();
    }
    return table;
}

}   // namespace content
