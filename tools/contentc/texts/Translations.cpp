/*
 * Loads every language file of a folder when the object is made, then serves texts through `Row`,
 * a cell per entry of `languages`. On the way `Find` marks the lines it hands out and `Row` notes
 * the ids without a translation. `Report` reads only these two records, so it is right only once
 * the last row has been asked for.
 */
#include "tools/contentc/texts/Translations.h"

#include <set>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"

namespace content {
namespace {

/// "{0}{1}", in any order: what a translation must keep. It may write a number in its own way: "{1:D2}".
std::multiset<std::string> Placeholders(const std::string& text) {
    std::multiset<std::string> found;
    // Keeps the part from "{" up to ":" or "}", so "{1:D2}" and "{1}" both count as "{1". A
    // multiset also tells "{0} {0}" from "{0}".
    for (size_t at = 0; (at = text.find('{', at)) != std::string::npos; ++at)
        found.insert(text.substr(at, text.find_first_of(":}", at) - at));
    return found;
}

}   // namespace

Translations::Translations(Job& job, std::string folder) : job(job), folder(std::move(folder)) {
    for (const Language& language : languages) Read(language.name);
}

void Translations::Read(const std::string& language) {
    const std::string file = FileOf(language);
    if (!job.Exists(file)) return;
    size_t row = 0;
    for (const std::string& line : rt::Split(job.Read(file), '\n')) {
        ++row;
        if (line.empty() || line[0] == '#') continue;
        const size_t blank = line.find(' ');
        if (blank == std::string::npos)
            throw rt::DataError(file, row, "text", "there is no text behind the id");
        if (line.find('"') != std::string::npos)
            throw rt::DataError(file, row, "text", "a table cannot hold the sign \"");
        const std::string id = line.substr(0, blank), text = line.substr(blank + 1);
        if (!lines[language].emplace(id, Line{text}).second)
            throw rt::DataError(file, row, "id", "stands here twice");
        if (language == "en") english.emplace_back(id, text);
    }
}

const std::string* Translations::Find(const std::string& language, const std::string& id) {
    const auto found = lines[language].find(id);
    if (found == lines[language].end()) return nullptr;
    found->second.isUsed = true;
    return &found->second.text;
}

std::vector<std::string> Translations::Row(const std::string& id, const std::string& original) {
    std::vector<std::string> cells;
    for (const Language& language : languages) {
        const std::string* text = Find(language.name, id);
        if (!text && language.like) text = Find(language.like, id);
        // A variant may lack a text, since it borrows one. `cells` is empty only at the first
        // language, English, which is thus not reported either.
        if (!text && !language.like && !cells.empty()) missing[language.name].push_back(id);
        if (text && Placeholders(*text) != Placeholders(original))
            throw rt::DataError(FileOf(language.name), id + " has other placeholders than in English");
        cells.push_back(text ? *text : original);
    }
    return cells;
}

void Translations::Report() const {
    for (const auto& [language, ids] : missing)
        job.Warn(FileOf(language),
                 rt::Format("{0} texts are not translated, the first is {1}", ids.size(), ids[0]));
    // Variants count here as well: a line in their file that `Row` has not asked for is reported.
    for (const auto& [language, byId] : lines)
        for (const auto& [id, line] : byId)
            if (!line.isUsed) job.Warn(FileOf(language), "there is no English text " + id);
}

}   // namespace content
