/*
 * Gives the data checks their common ground: finding files in the built tree, listing and reading
 * tables, and taking cells and numbers out of rows. Questions about a single file are answered
 * with true or false, whereas an empty table folder, a short row or a bad number throws, so that a
 * check cannot pass on data it never read.
 */
#include "game/devtools/checker/CheckTables.h"

#include <algorithm>

#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

namespace checker {

std::string Section::Finish() const {
    // The report is passed as a value and not as the format, since names from the data could
    // contain braces.
    if (!text.empty()) rt::Log::Error("{0}", text);
    return text;
}

std::string BuiltLevelDirectory() {
    return rt::Folders::Data() + "/" + authoringFolder + "levels";
}

bool IsOnDisk(const std::string& path) {
    const std::string tree = rt::Folders::Data() + "/";
    // A file counts if it lies in the tree itself or under the same path in the authoring folder.
    return rt::Files::Exists(tree + path) || rt::Files::Exists(tree + authoringFolder + path);
}

bool IsSpriteOnDisk(const std::string& atlas, const std::string& sprite) {
    const auto sheet = rt::Files::Read(
        rt::Format("{0}/Assets/GameData/SpriteAtlas/{1}.spriteatlas", rt::Folders::Data(), atlas));
    // The quotes make the match exact: a search for "ball" does not find "ball_2". An atlas that
    // cannot be read has no sprites.
    return sheet && Has(*sheet, '"' + sprite + '"');
}

std::vector<std::string> ListTables(const std::string& folder, std::string_view part,
                                    std::initializer_list<std::string_view> without) {
    const std::string root = rt::Folders::Data() + "/" + Common::Util::GetCsvPath();
    const auto files = rt::Files::List(root + folder);
    // An empty list would let every check over it succeed, so a wrong folder is an error.
    if (files.empty()) throw rt::Error("there are no tables in " + root + folder);
    std::vector<std::string> tables;
    for (const std::string& file : files) {
        // Cuts the absolute path back to the part from the folder on, for example to
        // "gamedata/B/levels5.csv", which is the form RowsOf takes.
        const std::string table = file.substr(file.rfind(folder));
        if (table.ends_with(".csv") && Has(table, part) &&
            std::ranges::none_of(without, [&](auto word) { return Has(table, word); }))
            tables.push_back(table);
    }
    return tables;
}

std::vector<Row> RowsOf(const std::string& table) {
    return Common::Util::ReadCsv(table, true);
}

std::string FileNameOf(const std::string& path) {
    return path.substr(path.rfind('/') + 1);
}

std::string VariantOf(const std::string& table, std::string_view stem) {
    // Takes the name up to its first dot and removes the stem; "levels.csv" thus gives an empty
    // variant.
    return rt::Replace(rt::Split(FileNameOf(table), '.')[0], stem, "");
}

const std::string& Cell(const Row& row, int column) {
    if (column >= std::ssize(row))
        throw rt::Error(rt::Format("the row that begins with '{0}' has no column {1}",
                                   row.empty() ? "" : row[0], column));
    return row[static_cast<size_t>(column)];
}

// Throws where a lenient conversion might yield a number that looks valid and hides the bad cell.
int Strict(std::string_view text) {
    int number = 0;
    if (!rt::TryParse(text, number)) throw rt::Error(rt::Format("'{0}' is no whole number", text));
    return number;
}

}   // namespace checker
