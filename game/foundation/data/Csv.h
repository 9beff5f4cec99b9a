#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/core/Format.h"

/// The one reader of all design tables. It splits text into cells and gives them no meaning.
///
/// Every non-empty line is a row; cells are not trimmed. A quoted cell may hold commas and line breaks. No
/// cell can hold a quote: quotes only switch quoting on and off, wherever they stand.
namespace Common::Util {

using CsvRow = std::vector<std::string>;
using CsvRows = std::vector<CsvRow>;

/// Rows with columns found by name.
class CsvTable {
public:
    CsvRow Header;   // as written
    std::map<std::string, int, std::less<>> HeaderIndex;
    CsvRows Rows;   // without the header
    bool TrimFieldName = false;
    bool IgnoreCase = false;

    int IndexOf(std::string_view field) const;   // -1 when there is no such column
    std::vector<int> ResolveColumns(const std::vector<std::string>& fields) const;
    bool HasField(std::string_view field) const { return IndexOf(field) >= 0; }

    static std::string GetAt(const CsvRow& row, int column, std::string_view defaultValue);
    /// None when the column is missing or the row ends before it.
    std::optional<std::string> TryGet(const CsvRow& row, std::string_view field) const;
    std::string Get(const CsvRow& row, std::string_view field, std::string_view defaultValue) const;
};

/// "Assets/GameData/excels/", the folder of all tables.
std::string GetCsvPath();
bool IsCsvExist(std::string_view fileName);

/// Throws `rt::DataError` when the file is missing: ask `IsCsvExist` first where that may be.
CsvRows ReadCsv(std::string_view fileName, bool skipHeadline);
CsvRows ReadCsv(std::string_view path, std::string_view fileName, bool checkutf8, bool skipHeadline);
CsvTable ReadCsvTable(std::string_view fileName, bool ignoreCase = true, bool trimHeader = true,
                      bool checkutf8 = true);
CsvTable ReadCsvTable(std::string_view path, std::string_view fileName, bool ignoreCase, bool trimHeader,
                      bool checkutf8);
std::string ReadText(std::string_view path, std::string_view fileName, bool checkutf8 = true);
std::string ReadBytes(std::string_view path);
/// The non-empty lines.
std::vector<std::string> ReadAllLines(std::string_view fileName);
std::vector<std::string> ReadAllLines(std::string_view path, std::string_view fileName);

CsvRows ConvertStringToLLS(std::string_view data, bool skipHeadline);
CsvTable MakeCsvTable(std::string_view fileName, std::string_view data, bool ignoreCase, bool trimHeader);

/// Fills `{0}`, `{1}` of a file name with values that may come from outside, such as remote flags.
/// A part with a separator or ".." could lead out of the folder: it is logged and gives "", a file that never
/// exists.
std::string FileNameOfParts(std::string_view pattern, std::initializer_list<rt::FormatValue> parts);
template <class... Parts>
std::string FileName(std::string_view pattern, const Parts&... parts) {
    return FileNameOfParts(pattern, {rt::FormatValue(parts)...});
}

/// Called with the path of a table that no open bundle holds, to open the one that does.
void FetchTablesWith(std::function<void(const std::string& path)> fetch);

}   // namespace Common::Util
