/*
 * Reads text tables from the content and splits them into rows of cells, or into a table whose
 * columns are found by name. A read builds a path and lets Ships look for it; if it is missing,
 * the fetch function is asked once before a second look, and a path still missing throws. ReadText
 * then removes a byte order mark, ConvertStringToLLS cuts the text, and MakeCsvTable takes the
 * first row as header. The fetch function is shared by these reads, so FetchTablesWith has to run
 * before a table that needs fetching is read.
 */
#include "game/foundation/data/Csv.h"

#include <algorithm>

#include "runtime/assets/Bundle.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace Common::Util {
namespace {

struct Source {
    std::function<void(const std::string& path)> fetch;
};
rt::Static<Source> source;

// The second look decides, not the fetch: one that brought nothing leaves the answer false.
// IsCsvExist comes through here too, so even that question can start a fetch.
bool Ships(const std::string& path) {
    if (rt::Content::Has(path)) return true;
    if (source->fetch) source->fetch(path);
    return rt::Content::Has(path);
}

std::string Path(std::string_view folder, std::string_view name) {
    std::string path(folder);
    if (!path.empty() && path.back() != '/') path += '/';
    path += name;
    std::replace(path.begin(), path.end(), '\\', '/');
    return path;
}

/// The form in which two column names are compared.
std::string Key(std::string_view name, bool trim, bool ignoreCase) {
    if (trim) name = rt::Trim(name);
    return ignoreCase ? rt::ToLower(name) : std::string(name);
}

std::string ReadWhole(const std::string& path) {
    if (!Ships(path)) throw rt::DataError(path, "missing");
    return rt::Content::Read(path);
}

}   // namespace

int CsvTable::IndexOf(std::string_view field) const {
    // The name goes through the same Key with the same two flags as the header did. With both set,
    // a header " Id" is stored as "id" and found by "ID".
    const auto found = HeaderIndex.find(Key(field, TrimFieldName, IgnoreCase));
    return found == HeaderIndex.end() ? -1 : found->second;
}

std::vector<int> CsvTable::ResolveColumns(const std::vector<std::string>& fields) const {
    std::vector<int> columns;
    // An absent field stays in the list as -1, so positions match those in `fields`, and GetAt
    // answers such a column with the default.
    for (const auto& field : fields) columns.push_back(IndexOf(field));
    return columns;
}

std::string CsvTable::GetAt(const CsvRow& row, int column, std::string_view defaultValue) {
    // A row may be shorter than the header, so its own length is the limit.
    const bool inside = column >= 0 && column < static_cast<int>(row.size());
    return inside ? row[column] : std::string(defaultValue);
}

std::optional<std::string> CsvTable::TryGet(const CsvRow& row, std::string_view field) const {
    const int column = IndexOf(field);
    // No value means that the column or the cell is absent; a cell that is there but empty comes
    // back as an empty string.
    if (column < 0 || column >= static_cast<int>(row.size())) return {};
    return row[column];
}

std::string CsvTable::Get(const CsvRow& row, std::string_view field, std::string_view defaultValue) const {
    return GetAt(row, IndexOf(field), defaultValue);
}

CsvRows ConvertStringToLLS(std::string_view data, bool skipHeadline) {
    CsvRows rows;
    CsvRow row;
    std::string cell;
    bool quoted = false;
    size_t width = 0;

    const auto endCell = [&] {
        row.push_back(std::move(cell));
        cell.clear();
    };
    const auto endRow = [&] {
        endCell();
        width = std::max(width, row.size());
        rows.push_back(std::move(row));
        row = {};
        row.reserve(width);
    };

    while (!data.empty()) {
        // Runs of plain characters are copied in one go; only these four mean something.
        const size_t plain = std::min(data.find_first_of(quoted ? "\"" : "\",\r\n"), data.size());
        cell.append(data.substr(0, plain));
        data.remove_prefix(plain);
        if (data.empty()) break;
        const char sign = data[0];
        data.remove_prefix(1);
        // Quotes are dropped and only switch the mode: a,"b,c" gives the cells a and b,c. Line
        // breaks within quotes stay in the cell as well.
        if (sign == '"')
            quoted = !quoted;
        else if (sign == ',')
            endCell();
        else if (!cell.empty() || !row.empty())   // else an empty line, or the second half of CR LF
            endRow();
    }
    // Without this, a last line that has no line break after it would be lost.
    if (!cell.empty() || !row.empty()) endRow();
    if (skipHeadline && !rows.empty()) rows.erase(rows.begin());
    return rows;
}

CsvTable MakeCsvTable(std::string_view fileName, std::string_view data, bool ignoreCase, bool trimHeader) {
    CsvTable table;
    table.TrimFieldName = trimHeader;
    table.IgnoreCase = ignoreCase;
    table.Rows = ConvertStringToLLS(data, false);
    if (table.Rows.empty()) return table;

    table.Header = std::move(table.Rows.front());
    table.Rows.erase(table.Rows.begin());
    for (size_t column = 0; column < table.Header.size(); ++column) {
        const std::string key = Key(table.Header[column], trimHeader, ignoreCase);
        // A column without a name gets no index entry and can be reached by number only.
        if (key.empty()) continue;
        // Of two equal names try_emplace keeps the first, so lookups go to the left column and the
        // later one is only logged.
        if (!table.HeaderIndex.try_emplace(key, static_cast<int>(column)).second)
            rt::Log::Error("csv {0} has duplicate header: {1}", fileName,
                           trimHeader ? rt::Trim(table.Header[column]) : table.Header[column]);
    }
    return table;
}

std::string GetCsvPath() {
    return "Assets/GameData/excels/";
}

bool IsCsvExist(std::string_view fileName) {
    return !fileName.empty() && Ships(Path(GetCsvPath(), fileName));
}

CsvRows ReadCsv(std::string_view fileName, bool skipHeadline) {
    return ReadCsv(GetCsvPath(), fileName, true, skipHeadline);
}

CsvRows ReadCsv(std::string_view path, std::string_view fileName, bool checkutf8, bool skipHeadline) {
    rt::Log::Info("readcsv:{0}", fileName);
    return ConvertStringToLLS(ReadText(path, fileName, checkutf8), skipHeadline);
}

CsvTable ReadCsvTable(std::string_view fileName, bool ignoreCase, bool trimHeader, bool checkutf8) {
    return ReadCsvTable(GetCsvPath(), fileName, ignoreCase, trimHeader, checkutf8);
}

CsvTable ReadCsvTable(std::string_view path, std::string_view fileName, bool ignoreCase, bool trimHeader,
                      bool checkutf8) {
    rt::Log::Info("readcsv:{0}", fileName);
    return MakeCsvTable(fileName, ReadText(path, fileName, checkutf8), ignoreCase, trimHeader);
}

std::string ReadText(std::string_view path, std::string_view fileName, bool) {
    std::string text = ReadWhole(Path(path, fileName));
    // Left in, the mark would become part of the first cell, and the first column would not be
    // found by its name.
    if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);   // some editors mark UTF-8 that way
    return text;
}

std::string ReadBytes(std::string_view path) {
    // The empty folder adds nothing, so the path stays as given but for backslashes, which become
    // slashes.
    return ReadWhole(Path("", path));
}

std::vector<std::string> ReadAllLines(std::string_view fileName) {
    return ReadAllLines(GetCsvPath(), fileName);
}

std::vector<std::string> ReadAllLines(std::string_view path, std::string_view fileName) {
    const std::string text = ReadText(path, fileName);
    std::vector<std::string> lines;
    for (size_t begin = 0; begin < text.size();) {
        const size_t end = std::min(text.find_first_of("\r\n", begin), text.size());
        // Empty pieces are skipped, which covers blank lines as well as the gap between CR and LF.
        // Quotes mean nothing here, so a quoted cell with a line break comes out as two lines.
        if (end > begin) lines.push_back(text.substr(begin, end - begin));
        begin = end + 1;
    }
    return lines;
}

std::string FileNameOfParts(std::string_view pattern, std::initializer_list<rt::FormatValue> parts) {
    for (const auto& part : parts) {
        // Only text parts are tested. One refused part ends the call with an empty name, for which
        // IsCsvExist answers false.
        if (part.kind != rt::FormatValue::Kind::Text) continue;
        if (rt::Files::IsSafePart(part.text)) continue;
        rt::Log::Error("Refused file name {0} with '{1}'", pattern, part.text);
        return {};
    }
    return rt::FormatList(pattern, parts);
}

void FetchTablesWith(std::function<void(const std::string& path)> fetch) {
    // Replaces the earlier function; an empty one leaves reads with the content that is already
    // there.
    source->fetch = std::move(fetch);
}

}   // namespace Common::Util
