/*
 * Holds the texts of all languages and decides which language is spoken. `ReadTexts` fills one
 * table per language from the CSV, and `SpeakIn` sets the current language, through which `Find`
 * and `GetString` then look up every id. The language is the player's preference if there is one,
 * otherwise it is derived from the device's tag and code. Labels register here, and
 * `RefreshAllString` renders them again after a change. The table has to be read before `SpeakIn`,
 * which itself needs a text.
 */
#include "game/ui/texts/StringLoader.h"

#include "game/foundation/GameTime.h"
#include "game/foundation/data/Csv.h"
#include "game/foundation/log/EventLog.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/pictures/LocalizedImageDisplay.h"
#include "game/ui/texts/BlockedWordManager.h"
#include "game/ui/texts/LanguageTag.h"
#include "game/ui/texts/StringID.h"
#include "game/ui/texts/StringIDTMP.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"

namespace {

using Language = LanguageSetting;

/// What a device's language code leads to where its tag names none of ours, and its splash.
struct DeviceLanguage {
    const char* code;
    Language::eLanguage language;
    const char* tag = "";   // the splash belongs to this tag only; empty = to all
    SplashStyle splash = SplashStyle::Default;
};
// "in" is the older ISO code for "id", so both rows lead to the same language and splash.
constexpr DeviceLanguage deviceLanguages[] = {
    {"en", Language::EN, "en-gb", SplashStyle::Player11}, {"es", Language::ES, "", SplashStyle::Player09},
    {"pt", Language::PT, "pt-br", SplashStyle::Player10}, {"id", Language::ID, "", SplashStyle::Player13},
    {"in", Language::ID, "", SplashStyle::Player13},      {"pl", Language::PL, "", SplashStyle::Player12},
};

}   // namespace

void StringLoader::ReadTexts() {
    // Complete before it replaces the old one: a broken file leaves the texts as they were.
    std::map<eLanguage, Texts> read;
    const auto rows = Common::Util::ReadCsv("ui_string.csv", false);
    if (rows.empty()) throw rt::DataError("ui_string.csv", "the table is empty");
    // The first column holds the ids, the others follow the order of `eLanguage`. Columns beyond
    // the known languages are ignored. An empty heading row gives -1, so nothing is read and the
    // check for English below throws.
    const int languages = std::min<int>(static_cast<int>(rows[0].size()) - 1, Language::TOTAL_COUNT);
    for (int language = 0; language < languages; ++language) read[eLanguage(language)].reserve(rows.size());
    // Row 0 is the heading. A short row leaves its last languages without an entry: three cells
    // fill languages 0 and 1 only. If an id comes twice, the later row wins.
    for (size_t row = 1; row < rows.size(); ++row)
        for (int language = 0; language < languages && language + 1 < static_cast<int>(rows[row].size());
             ++language)
            read[eLanguage(language)][rows[row][0]] = rows[row][static_cast<size_t>(language) + 1];
    if (!read.contains(Language::EN) || read[Language::EN].empty())
        throw rt::DataError("ui_string.csv", "there is no English text");
    stringsdata = std::move(read);
}

void StringLoader::Init() {
    ReadTexts();
    for (int language = 0; language < Language::TOTAL_COUNT; ++language)
        Language::GetFontByLanguage(eLanguage(language));
    SpeakIn(GetLocalizedLanguage());
    BlockedWordManager::Instance().Init();
}

void StringLoader::InitBeforeSave() {
    if (!stringsdata.empty()) return;
    try {
        ReadTexts();
        // Takes the preference or the device's language directly, without asking the A/B test as
        // `Init` does.
        SpeakIn(RefreshLocalizedLanguage());
    } catch (const std::exception& error) {
        rt::Log::Warning("there are no texts: {0}", error.what());
    }
}

const std::string* StringLoader::Find(std::string_view id) const {
    // `TableOf` may lead several languages to one table. The result points into `stringsdata` and
    // ends with the next `ReadTexts`.
    const auto texts = stringsdata.find(Language::TableOf(Language::Language()));
    if (texts == stringsdata.end()) return nullptr;
    const auto found = texts->second.find(std::string(id));
    return found == texts->second.end() ? nullptr : &found->second;
}

std::string StringLoader::GetString(std::string_view id) const {
    if (stringsdata.empty()) rt::Log::Error("stringloader have not intial");   // sic
    // The table writes a line break as a backslash and an "n"; here the two characters become a
    // real one.
    if (const std::string* text = Find(id)) return rt::Replace(*text, "\\n", "\n");
    rt::Log::Warning("failed load string {0}", id);
    return std::string(id);
}

std::string StringLoader::GetString(std::string_view id, std::span<const rt::FormatValue> args) const {
    // A missing text comes back as its id, which is then formatted like any other.
    return rt::FormatList(GetString(id), args);
}

void StringLoader::Prefer(std::string_view tag) {
    preferred = LanguageOfTag(tag);
}

void StringLoader::RefreshAllString() {
    // The loop runs over a copy, so a label that registers meanwhile is not visited in this pass.
    const auto labels = StringList;
    for (StringID* label : labels) label->Refresh();
    const auto richLabels = StringTMPList;
    for (StringIDTMP* label : richLabels) label->Refresh();
}

StringLoader::eLanguage StringLoader::GetLocalizedLanguage() {
    // Reads as (test or preference) ? ... : English. A preference therefore counts even where the
    // test is off.
    return PZ::ABTest::Localization() || preferred ? RefreshLocalizedLanguage() : Language::EN;
}

StringLoader::eLanguage StringLoader::RefreshLocalizedLanguage() {
    // Returns before the device is looked at, so neither the splash nor the event log is touched.
    if (preferred) return *preferred;
    const rt::Profile& device = rt::Profile::Current();
    const std::string& code = device.languageName;
    const std::string tag = rt::ToLower(device.languageTag);
    rt::Log::Info("Localized language: {0}, {1}", code, tag);
    const std::string both = code + "|" + tag;
    if (code == "zh" || code == "hi") EventLog::LogEvent("detect_lang", "lang", both);
    // The full tag goes first, since it can tell apart what the bare code cannot; the table only
    // fills in where the tag gave nothing.
    std::optional<eLanguage> language = LanguageOfTag(tag);
    for (const DeviceLanguage& known : deviceLanguages) {
        if (code != known.code) continue;
        // Independent of how the language was found. The device "pt" with "pt-BR", lowered to
        // "pt-br", gets Player10; with "pt-pt" the splash stays as it was.
        if (*known.tag == 0 || tag == known.tag) LocalizedImageDisplay::SetCurrentStyle(known.splash);
        if (!language) language = known.language;
    }
    if (!language) EventLog::LogEvent("no_detect_lang", "lang", both);
    return language.value_or(Language::EN);
}

void StringLoader::CheckLocalLanguage() {
    const eLanguage device = RefreshLocalizedLanguage();
    // With a preference set, this compares the preference, so a change on the device has no
    // effect.
    if (device == Language::Language()) return;
    SpeakIn(device);
    RefreshAllString();
}

void StringLoader::SpeakIn(eLanguage language) const {
    // Has to come first: `GetString` looks in the table of the current language, and the time
    // units would otherwise stay in the old one.
    Language::SetLanguage(language);
    PZ::Utils::SetTimeUnits(GetString("time_units"));
}
