#include "tools/contentc/texts/Texts.h"

#include <map>
#include <set>
#include <vector>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"
#include "tools/contentc/frame/Build.h"

namespace content {
namespace {

/// Columns of the table. A variant has only the texts that differ from its language.
struct Column {
    const char* name;   // header and file
    const char* like = nullptr;
};
constexpr Column columns[] = {{"en"},
                              {"fr"},
                              {"it"},
                              {"de"},
                              {"es"},
                              {"ja"},
                              {"pt"},
                              {"ru"},
                              {"zh-cn"},
                              {"zh-tw"},
                              {"zh-hk", "zh-tw"},
                              {"ko"},
                              {"ar"},
                              {"nl"},
                              {"tr"},
                              {"id"},
                              {"th"},
                              {"vi"},
                              {"en-gb", "en"},
                              {"fa"},
                              {"pl"},
                              {"sv"},
                              {"hi"}};

struct Texts {
    std::vector<std::string> order;
    std::map<std::string, std::string> byId;
};

Texts ReadTexts(Job& job, const std::string& language) {
    Texts texts;
    const std::string file = "assets/text/" + language + ".txt";
    if (!job.Exists(file)) return texts;
    size_t row = 0;
    for (const std::string& line : rt::Split(job.Read(file), '\n')) {
        ++row;
        if (line.empty() || line[0] == '#') continue;
        const size_t blank = line.find(' ');
        if (blank == std::string::npos)
            throw rt::DataError(file, row, "text", "there is no text behind the id");
        if (line.find('"') != std::string::npos)
            throw rt::DataError(file, row, "text", "a table cannot hold the sign \"");
        const std::string id = line.substr(0, blank);
        if (!texts.byId.emplace(id, line.substr(blank + 1)).second)
            throw rt::DataError(file, row, "id", "stands here twice");
        texts.order.push_back(id);
    }
    return texts;
}

/// "{0}{1:F2}", in any order: what a translation must keep.
std::multiset<std::string> Placeholders(const std::string& text) {
    std::multiset<std::string> found;
    for (size_t at = 0; (at = text.find('{', at)) != std::string::npos; ++at)
        found.insert(text.substr(at, text.find('}', at) - at));
    return found;
}

void BuildTexts(Job& job) {
    const Texts english = ReadTexts(job, "en");
    std::map<std::string, Texts> all;
    for (const Column& column : columns) all[column.name] = ReadTexts(job, column.name);

    std::string table = "id";
    for (const Column& column : columns) table += "," + std::string(column.name);
    std::map<std::string, int> missing;
    for (const std::string& id : english.order) {
        table += "\n" + id;
        const std::string& original = english.byId.at(id);
        for (const Column& column : columns) {
            const auto find = [&](const char* language) -> const std::string* {
                const auto found = all[language].byId.find(id);
                return found == all[language].byId.end() ? nullptr : &found->second;
            };
            const std::string* text = find(column.name);
            if (!text && column.like) text = find(column.like);
            if (!text) ++missing[column.name];
            if (!text) text = &original;
            if (Placeholders(*text) != Placeholders(original))
                throw rt::DataError(rt::Format("assets/text/{0}.txt", column.name),
                                    id + " has other placeholders than in English");
            table += ",\"" + *text + "\"";
        }
    }
    for (const auto& [language, count] : missing)
        job.Warn("assets/text", rt::Format("{0} texts are not translated: {1}", count, language));
    job.Write("Assets/GameData/excels/ui_string.csv", table + "\n");
}

}   // namespace

void DeclareTexts(Build& build) {
    build.Add("ui_string", "", BuildTexts);
    build.Add("blocked_words", "", [](Job& job) {
        job.Write("Assets/GameData/excels/blocked_words.csv", job.Read("assets/text/blocked_words.csv"));
    });
}

}   // namespace content
