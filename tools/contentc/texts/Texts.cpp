/*
 * Declares the jobs that write the game's text tables from the sources under assets/text. Two
 * folders of translations become one table each, with a row per English text and a column per
 * language, and the list of blocked words is copied as it is.
 */
#include "tools/contentc/texts/Texts.h"

#include "tools/contentc/frame/Build.h"
#include "tools/contentc/texts/Translations.h"

namespace content {
namespace {

void BuildTable(Job& job, const std::string& folder, const std::string& name) {
    Translations translations(job, folder);
    std::string table = "text";   // "id" is a language
    for (const Language& language : languages) table += "," + std::string(language.name);
    for (const auto& [id, original] : translations.English()) {
        table += "\n" + id;
        // Only the cells are quoted, the id is not. Row must give its cells in the order of
        // languages, or they land under the wrong heading.
        for (const std::string& cell : translations.Row(id, original)) table += ",\"" + cell + "\"";
    }
    translations.Report();
    job.Write("Assets/GameData/excels/" + name + ".csv", table + "\n");
}

}   // namespace

void DeclareTexts(Build& build) {
    for (const auto& [folder, name] :
         {std::pair{"assets/text", "ui_string"}, {"assets/text/cards", "card_collection_event_1"}})
        build.Add(name, "", [folder = folder, name = name](Job& job) { BuildTable(job, folder, name); });
    build.Add("blocked_words", "", [](Job& job) {
        job.Write("Assets/GameData/excels/blocked_words.csv", job.Read("assets/text/blocked_words.csv"));
    });
}

}   // namespace content
