/*
 * Walks the rows of a table and converts their cells to typed values. `TableFile` holds the text,
 * and its iterator hands out a `TableRow` that only refers to it, so a row must not outlive its
 * table. The typed readers fetch their cell through `Text`, which checks that the column exists,
 * and failures end in `Fail`.
 */
#include "game/foundation/data/TableRow.h"

#include <charconv>

#include "game/foundation/data/Numbers.h"
#include "runtime/core/Error.h"
#include "runtime/core/Text.h"

namespace Common::Util {
namespace {

bool ReadBool(std::string_view text, bool& value) {
    std::string lower;
    // Blanks are dropped and `| 0x20` turns ASCII capitals into small letters: " TRUE" is read as
    // "true".
    for (char c : text)
        if (c != ' ') lower += static_cast<char>(c | 0x20);
    // The value is false for bad text as well, which lets `Bool` ignore the result.
    value = lower == "true";
    return value || lower == "false";
}

}   // namespace

void TableRow::Fail(int column, std::string_view why) const {
    std::string name = std::to_string(column);
    // Column 3 under the header "Price" is reported as "3 (Price)", or as "3" when there is no
    // header text.
    if (column < static_cast<int>(header.size()) && !header[column].empty())
        name += " (" + header[column] + ")";
    throw rt::DataError(file, number, name, why);
}

const std::string& TableRow::Text(int column) const {
    if (!Has(column)) Fail(column, "missing");
    return cells[column];
}

std::string TableRow::NeedText(int column) const {
    if (Text(column).empty()) Fail(column, "empty");
    return cells[column];
}

int TableRow::Int(int column) const {
    return IntUS::Parse(Text(column));
}

int TableRow::NeedInt(int column) const {
    int value;
    if (!IntUS::TryParse(Text(column), value)) Fail(column, "not a whole number: '" + cells[column] + "'");
    return value;
}

float TableRow::Float(int column) const {
    float value;
    FloatUS::TryParse(Text(column), value);
    return value;
}

float TableRow::NeedFloat(int column) const {
    float value;
    if (!FloatUS::TryParse(Text(column), value)) Fail(column, "not a number: '" + cells[column] + "'");
    return value;
}

bool TableRow::Bool(int column) const {
    bool value;
    ReadBool(Text(column), value);
    return value;
}

bool TableRow::NeedBool(int column) const {
    bool value;
    if (!ReadBool(Text(column), value)) Fail(column, "neither True nor False: '" + cells[column] + "'");
    return value;
}

rt::Color TableRow::NeedColor(int column) const {
    const std::string& text = Text(column);
    uint32_t value = 0;
    // Takes bare hex digits such as "FF8000". A "#", an "0x" or a blank leaves characters unread
    // or fails at once, and so does an empty cell.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    if (error != std::errc() || end != text.data() + text.size())
        Fail(column, "not a colour: '" + text + "'");
    return rt::Color::Hex(value);
}

rt::Vec3 TableRow::NeedVec3(int column) const {
    const auto parts = List(column, ',');
    rt::Vec3 value;
    if (parts.size() != 3 || !FloatUS::TryParse(parts[0], value.x) || !FloatUS::TryParse(parts[1], value.y) ||
        !FloatUS::TryParse(parts[2], value.z))
        Fail(column, "not three numbers: '" + cells[column] + "'");
    return value;
}

std::vector<std::string> TableRow::List(int column, char separator) const {
    return rt::Split(Text(column), separator);
}

std::vector<int> TableRow::Ints(int column) const {
    std::vector<int> values;
    // A bad part still takes its place as 0: "3|x|5" gives 3, 0, 5, and an empty cell gives a
    // single 0.
    for (const auto& part : List(column)) values.push_back(IntUS::Parse(part));
    return values;
}

std::vector<int> TableRow::NeedInts(int column) const {
    std::vector<int> values;
    // An empty cell has one empty part, so it throws here instead of giving an empty list.
    for (const auto& part : List(column))
        if (!IntUS::TryParse(part, values.emplace_back())) Fail(column, "not a whole number: '" + part + "'");
    return values;
}

// The parameter has been moved from by the time the rows are read, hence `this->name`. This needs
// `name` to be declared before `rows`.
TableFile::TableFile(std::string name, bool hasHeader)
    : name(std::move(name)), rows(ReadCsv(this->name, false)), hasHeader(hasHeader) {}

TableRow TableFile::Iterator::operator*() const {
    // Static because the row keeps a reference to its header.
    static const CsvRow none;
    // With a header the first record is `rows[1]` and gets number 2.
    return {table.name, table.hasHeader ? table.rows[0] : none, table.rows[row], row + 1};
}

}   // namespace Common::Util
