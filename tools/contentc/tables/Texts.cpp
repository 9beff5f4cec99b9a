/*
 * Collects the career's texts as rows, one text per language under each id, and turns them into a
 * table. The constructor loads all texts that the translations hold, and later calls add texts,
 * invented names and countries. Each row passes through AddRow, which refuses a wrong number of
 * languages or a repeated id. Finish can therefore write the rows without checks, sorted by id
 * because the map is.
 */
#include "tools/contentc/tables/Texts.h"

#include <unicode/uldnames.h>

#include <memory>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"

namespace content {
namespace {

std::string CountryName(const std::string& iso, const char* language) {
    UErrorCode error = U_ZERO_ERROR;
    UDisplayContext shortForm[] = {UDISPCTX_LENGTH_SHORT};   // "Hong Kong", not its full title
    const std::unique_ptr<ULocaleDisplayNames, decltype(&uldn_close)> names(
        uldn_openForContext(language, shortForm, 1, &error), uldn_close);
    char16_t name[200];
    const int length = uldn_regionDisplayName(names.get(), iso.c_str(), name, 200, &error);
    // One check serves both calls, since ICU functions return at once when the error code already
    // holds a failure. A name too long for the buffer is a failure too, so the length stays within
    // it.
    if (U_FAILURE(error)) throw rt::Error("No name for country " + iso + " in " + language);
    return rt::ToUtf8(std::u16string_view(name, length));
}

}   // namespace

Texts::Texts(Job& job) : translations(job, "assets/text/career") {
    for (const auto& [id, english] : translations.English()) Add(id, english);
}

void Texts::Add(const std::string& id, const std::string& english) {
    AddRow(id, translations.Row(id, english));
}

void Texts::AddName(const std::string& id, const std::string& name) {
    AddRow(id, std::vector<std::string>(std::size(languages), name));
}

void Texts::AddRow(const std::string& id, std::vector<std::string> all) {
    if (all.size() != std::size(languages)) throw rt::DataError(id, "needs a text for each language");
    if (!texts.emplace(id, std::move(all)).second) throw rt::DataError(id, "two texts with this id");
}

void Texts::AddNations(const World& world) {
    for (const Nation& nation : world.nations) {
        std::vector<std::string> names;
        // Written names win over the library's. They must follow the order of `languages`, as only
        // their number is checked.
        if (const auto written = world.writtenNames.find(nation.id); written != world.writtenNames.end())
            names = written->second;
        else
            for (const Language& language : languages)
                names.push_back(CountryName(nation.iso, language.locale));
        AddRow(nation.team->nameId, names);
        // The women's team has the id of the men's plus "_Women", so this matches its own nameId.
        AddRow(nation.team->nameId + "_Women", std::move(names));
    }
}

CsvText Texts::Finish() const {
    translations.Report();
    std::string header = "text";   // "id" is a language
    for (const Language& language : languages) header += "," + std::string(language.name);
    CsvText table("gamedata/B/strings.csv", header);
    for (const auto& [id, all] : texts) {
        table.Start();
        table.Add(id);
        table.AddAll(all);
        table.End();
    }
    return table;
}

}   // namespace content
