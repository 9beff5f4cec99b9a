#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/data/Csv.h"

/// What the data checks share: the files of the built tree, and their reports.
namespace checker {

using Row = Common::Util::CsvRow;

inline const std::string planFolder = "gamedata/B/";
/// What `contentc` writes only for these checks lies below this folder, by the same paths.
inline const std::string authoringFolder = "authoring/";

/// One part of a report.
class Section {
public:
    template <class... Values>
    void Add(std::string_view line, const Values&... values) {
        text += rt::Format(line, values...);
    }
    /// Logs it as an error unless it is empty.
    std::string Finish() const;
    const std::string& Text() const { return text; }

private:
    std::string text;
};

/// Where `contentc` leaves each level as JSON.
std::string BuiltLevelDirectory();
bool IsOnDisk(const std::string& path);
bool IsSpriteOnDisk(const std::string& atlas, const std::string& sprite);
/// The tables below a folder of the tables whose path has `part` and none of `without`, sorted; by their
/// names there.
std::vector<std::string> ListTables(const std::string& folder, std::string_view part = {},
                                    std::initializer_list<std::string_view> without = {});
/// Without the header.
std::vector<Row> RowsOf(const std::string& table);

std::string FileNameOf(const std::string& path);
/// "5" for "gamedata/B/levels5.csv" and the stem "levels".
std::string VariantOf(const std::string& table, std::string_view stem);
/// The champion road's scenes have one more column before their texts.
inline int ShiftOf(const std::string& variant) {
    return variant == "2022" ? 1 : 0;
}

// Both throw.
const std::string& Cell(const Row& row, int column);
int Strict(std::string_view text);

inline bool Has(std::string_view text, std::string_view part) {
    return text.find(part) != text.npos;
}

}   // namespace checker
