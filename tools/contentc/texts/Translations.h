#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/gamedata/career/Plot.h"
#include "tools/contentc/frame/Job.h"

namespace content {

/// A column of every table of texts.
struct Language {
    const char* name;             // of its file
    const char* locale;           // for the language library
    const char* like = nullptr;   // a variant has only the texts that differ from this one
};
inline constexpr Language languages[] = {{"en", "en"},
                                         {"fr", "fr"},
                                         {"it", "it"},
                                         {"de", "de"},
                                         {"es", "es"},
                                         {"ja", "ja"},
                                         {"pt", "pt"},
                                         {"ru", "ru"},
                                         {"zh-cn", "zh_Hans"},
                                         {"zh-tw", "zh_Hant_TW"},
                                         {"zh-hk", "zh_Hant_HK", "zh-tw"},
                                         {"ko", "ko"},
                                         {"ar", "ar"},
                                         {"nl", "nl"},
                                         {"tr", "tr"},
                                         {"id", "id"},
                                         {"th", "th"},
                                         {"vi", "vi"},
                                         {"en-gb", "en_GB", "en"},
                                         {"fa", "fa"},
                                         {"pl", "pl"},
                                         {"sv", "sv"},
                                         {"hi", "hi"}};
static_assert(std::size(languages) == PZ::GameData::LanguageCount,
              "docs/languages.md lists where one stands");

/// The files of one folder, one for each language, with a line "id text" for each text.
class Translations {
public:
    Translations(Job& job, std::string folder);

    /// The ids of "en.txt" in its order, with their texts.
    const std::vector<std::pair<std::string, std::string>>& English() const { return english; }
    /// A cell for each language; the original stands in for a missing one. Throws if a placeholder differs.
    std::vector<std::string> Row(const std::string& id, const std::string& original);
    /// After the last row: warns of what is not translated, and of lines that no row has asked for.
    void Report() const;

private:
    void Read(const std::string& language);
    std::string FileOf(const std::string& language) const { return folder + "/" + language + ".txt"; }
    const std::string* Find(const std::string& language, const std::string& id);

    struct Line {
        std::string text;
        bool isUsed = false;
    };
    Job& job;
    std::string folder;
    std::vector<std::pair<std::string, std::string>> english;
    std::map<std::string, std::map<std::string, Line>> lines;   // by language and id
    std::map<std::string, std::vector<std::string>> missing;    // ids by language
};

}   // namespace content
