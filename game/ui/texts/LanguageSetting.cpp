/*
 * Keeps the current language in one shared state and looks up what writes it: tag, font names and
 * letter spacing come from a constant table indexed by the language. A change is stored, passed to
 * fonts and sorting, and then announced to listeners such as `ReadingDirection`. The two font
 * lookups load their configuration when first asked, through the loaders that `AddFontLoaders`
 * registers, and remember the fonts they find.
 */
#include "game/ui/texts/LanguageSetting.h"

#include <map>
#include <nlohmann/json.hpp>

#include "game/gamedata/career/Plot.h"
#include "game/net/save/EasySave.h"
#include "runtime/core/Error.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/text/Fonts.h"

namespace {

using Language = LanguageSetting;

struct LanguageRow {
    const char* tag;
    const char* font;      // of plain labels
    const char* fontTMP;   // of rich ones
    float charSpace;
};

constexpr const char* latin = "BarlowCondensed-Bold";
constexpr const char* heavy = "STHeitiSC-Medium-02";
constexpr const char* thai = "NotoSansThaiFull-Bold";
constexpr const char* chinese = "SourceHanSansCN-Bold";

// The enum's value is the index, so a row must stand where its language stands in `eLanguage`. The
// assertions below compare the counts, not the order.
constexpr LanguageRow rows[] = {
    {"en", latin, latin, -2},
    {"fr", heavy, heavy, 0},
    {"it", latin, latin, -2},
    {"de", latin, latin, -2},
    {"es", latin, latin, -2},
    {"ja", latin, chinese, -2},
    {"pt-BR", latin, latin, -2},
    {"ru", heavy, heavy, 0},
    {"zh-Hans", latin, chinese, -2},
    {"zh-Hant", latin, chinese, -2},
    {"zh-Hant-HK", latin, chinese, -2},
    {"ko", latin, "SourceHanSerifKR-Bold", -2},
    {"ar", latin, "arial", -2},
    {"nl", latin, latin, -2},
    {"tr", latin, latin, -2},
    {"id", latin, latin, -2},
    {"th", thai, thai, 0},
    {"vi", latin, latin, 0},
    {"en-GB", latin, latin, 0},
    {"fa", latin, latin, 0},
    {"pl", latin, latin, -2},
    {"sv", latin, latin, 0},
    {"hi", latin, "MangalRegular", 0},
};
static_assert(std::size(rows) == Language::TOTAL_COUNT, "docs/languages.md lists where a language stands");
static_assert(PZ::GameData::LanguageCount == Language::TOTAL_COUNT);

struct LanguageState {
    Language::eLanguage language = Language::EN;
    Language::LanguageEvent changed;
    std::shared_ptr<FontContainer> container;
    std::shared_ptr<FontTMPContainer> TMPContainer;
    // Filled as languages are asked for; a font that was not found is not entered.
    std::map<Language::eLanguage, std::string> languageToFont;
    std::map<Language::eLanguage, FontTMPEntry> languageToFontTMP;
};
rt::Static<LanguageState> state;

const LanguageRow& RowOf(Language::eLanguage language) {
    return rows[Language::TableOf(language)];
}

}   // namespace

LanguageSetting::eLanguage LanguageSetting::Language() {
    return state->language;
}

LanguageSetting::LanguageEvent& LanguageSetting::OnSetLanguage() {
    return state->changed;
}

LanguageSetting::eLanguage LanguageSetting::TableOf(eLanguage language) {
    // Values from `TOTAL_COUNT` on have no row. `ES_ES` is 24 with 23 rows, so it reads the
    // English one instead of reaching past the table.
    return language >= 0 && language < TOTAL_COUNT ? language : EN;
}

bool LanguageSetting::IsRightToLeft() {
    return Language() == AR || Language() == FA;
}

const char* LanguageSetting::Tag(eLanguage language) {
    return RowOf(language).tag;
}

void LanguageSetting::SetLanguage(eLanguage language) {
    // Stored before the event goes out, because listeners ask `Language()` or `IsRightToLeft()`
    // again and would otherwise act on the old language. Fonts and sorting are switched first for
    // the same reason: whoever hears the event finds them ready.
    state->language = language;
    rt::Fonts::SetLanguage(Tag(language));
    rt::SetSortLanguage(Tag(language));
    state->changed.Invoke(language);
    EasySave::SetInt("language", language);   // for the server; the next start asks the device again
}

std::string LanguageSetting::GetFontByLanguage(eLanguage language) {
    // After a failed load the container stays null, so the next call tries again.
    if (!state->container)
        state->container = rt::Assets::Load<FontContainer>("Assets/GameData/Font/FontConfig.asset");
    if (const auto known = state->languageToFont.find(language); known != state->languageToFont.end())
        return known->second;
    if (!state->container) return {};
    // The table names the wanted font, but it counts only if the configuration lists it too. For
    // `FR` the loop looks for "STHeitiSC-Medium-02"; if that is absent the caller gets an empty
    // name, not another language's font.
    for (const std::string& font : state->container->Fonts)
        if (font == RowOf(language).font) return state->languageToFont[language] = font;
    return {};
}

FontTMPEntry LanguageSetting::GetFontTMPByLanguage(eLanguage language) {
    if (!state->TMPContainer)
        state->TMPContainer = rt::Assets::Load<FontTMPContainer>("Assets/GameData/Font/FontTMPConfig.asset");
    if (const auto known = state->languageToFontTMP.find(language); known != state->languageToFontTMP.end())
        return known->second;
    if (!state->TMPContainer) return {};
    // Works like the plain lookup, but compares with `fontTMP` and returns the whole entry, so the
    // caller gets the materials along with the name. An empty `font` means that nothing matched.
    for (const FontTMPEntry& entry : state->TMPContainer->FontTMPs)
        if (entry.font == RowOf(language).fontTMP) return state->languageToFontTMP[language] = entry;
    return {};
}

float LanguageSetting::FontTMPCharSpace(eLanguage language) {
    return RowOf(language).charSpace;
}

// Every name stands for the same letters: plain labels take the cut for words, rich ones the cut for
// headlines, and each letter comes from the font that has it.

void AddFontLoaders() {
    using Json = nlohmann::json;
    rt::Assets::AddLoader<FontContainer>([](const std::string& path) {
        auto container = std::make_shared<FontContainer>();
        container->Fonts = Json::parse(rt::ReadContentText(path)).at("Fonts").get<std::vector<std::string>>();
        // Each name is defined while the list loads, so `GetFontByLanguage` cannot return one from
        // it that is still undefined.
        for (const std::string& font : container->Fonts) rt::Fonts::DefineLike(font, rt::Fonts::Words);
        return container;
    });
    rt::Assets::AddLoader<FontTMPContainer>([](const std::string& path) {
        auto container = std::make_shared<FontTMPContainer>();
        const Json file = Json::parse(rt::ReadContentText(path));   // the loop only borrows it
        // An entry without "font" throws, while one without "materials" gets an empty list.
        for (const Json& entry : file.at("FontTMPs"))
            container->FontTMPs.push_back(
                {entry.at("font"), entry.value("materials", std::vector<std::string>())});
        return container;
    });
}
