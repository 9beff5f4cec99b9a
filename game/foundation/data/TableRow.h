#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/data/Csv.h"
#include "runtime/math/Vec.h"

namespace Common::Util {

/// One row of a table on its way into a typed record. Columns count from 0.
///
/// A plain reader takes an empty or bad cell as 0 or false; its `Need...` twin throws `rt::DataError`, which
/// names file, row and column. Reading a column that the row does not have always throws.
class TableRow {
public:
    TableRow(std::string_view file, const CsvRow& header, const CsvRow& cells, size_t number)
        : file(file), header(header), cells(cells), number(number) {}

    /// As an editor shows it: the header is row 1.
    size_t Number() const { return number; }
    int Size() const { return static_cast<int>(cells.size()); }
    bool Has(int column) const { return column < Size(); }

    const std::string& Text(int column) const;
    /// "" for a column that the row may lack.
    std::string TextIfAny(int column) const { return Has(column) ? cells[column] : std::string(); }
    std::string NeedText(int column) const;

    int Int(int column) const;
    int NeedInt(int column) const;
    float Float(int column) const;
    float NeedFloat(int column) const;
    bool Bool(int column) const;
    bool NeedBool(int column) const;
    /// False for a column that the row may lack.
    bool NeedBoolIfAny(int column) const { return Has(column) && NeedBool(column); }
    rt::Color NeedColor(int column) const;   // RRGGBB in hex
    rt::Vec3 NeedVec3(int column) const;     // "x,y,z"

    /// Parts between the separators; an empty cell has one empty part.
    std::vector<std::string> List(int column, char separator = '|') const;
    std::vector<int> Ints(int column) const;
    std::vector<int> NeedInts(int column) const;

    [[noreturn]] void Fail(int column, std::string_view why) const;

private:
    std::string_view file;
    const CsvRow& header;
    const CsvRow& cells;
    size_t number;
};

/// A file read for its records: `for (TableRow row : TableFile("clubs.csv"))`.
class TableFile {
public:
    explicit TableFile(std::string name, bool hasHeader = true);

    class Iterator {
    public:
        Iterator(const TableFile& table, size_t row) : table(table), row(row) {}
        TableRow operator*() const;
        Iterator& operator++() { return ++row, *this; }
        bool operator!=(const Iterator& other) const { return row != other.row; }

    private:
        const TableFile& table;
        size_t row;
    };
    Iterator begin() const { return {*this, hasHeader ? 1u : 0u}; }
    Iterator end() const { return {*this, std::max<size_t>(rows.size(), hasHeader)}; }

    const std::string& Name() const { return name; }

private:
    std::string name;
    CsvRows rows;   // with the header
    bool hasHeader;
};

}   // namespace Common::Util
