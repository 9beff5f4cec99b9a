/*
 * Checks how CSV text becomes rows, how columns are found by name, and how files are named and
 * read. The text cases set the quoting rules the tables rely on. The later tests show that
 * failures differ: a missing column or cell gives a fallback, a file name that leaves its folder
 * is refused with a log entry, and a bad number or a missing file throws.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "game/foundation/data/Csv.h"
#include "game/foundation/data/TableRow.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"

using namespace Common::Util;

TEST(Csv, ReadsWhatTheTablesWereWrittenFor) {
    struct Case {
        const char* what;
        const char* text;
        CsvRows rows;
    };
    // A quote only switches quoting on or off and is not kept, so "a""b" gives ab where common CSV
    // gives a"b. A line with no text and no comma makes no row, even if it holds a pair of quotes,
    // whereas two commas make three empty cells.
    const Case cases[] = {
        {"nothing", "", {}},
        {"CR LF, an empty line, no break at the end",
         "a,b\r\n1,2\r\n\r\n3,4",
         {{"a", "b"}, {"1", "2"}, {"3", "4"}}},
        {"comma in quotes", "\"x,y\",z\n", {{"x,y", "z"}}},
        {"quotes back to back", "\"a\"\"b\"\n", {{"ab"}}},
        {"quote in the middle", "a\"b,c\"d\n", {{"ab,cd"}}},
        {"line break in quotes", "\"a\nb\",c\n", {{"a\nb", "c"}}},
        {"empty cells at the end", "1,2,\n,,\n", {{"1", "2", ""}, {"", "", ""}}},
        {"only quotes", "\"\"\n1\n", {{"1"}}},
        {"a quote that never ends", "a,\"b\nc,d", {{"a", "b\nc,d"}}},
        {"blanks stay", " a , b\n", {{" a ", " b"}}},
    };
    for (const auto& [what, text, rows] : cases) {
        SCOPED_TRACE(what);
        EXPECT_EQ(ConvertStringToLLS(text, false), rows);
        // Empty text has no first row to leave out, and begin() + 1 would then be out of range.
        const CsvRows withoutFirst(rows.empty() ? rows.begin() : rows.begin() + 1, rows.end());
        EXPECT_EQ(ConvertStringToLLS(text, true), withoutFirst);
    }
}

TEST(Csv, FindsColumnsByName) {
    rt::Log::Capture log;
    const CsvTable table = MakeCsvTable("some.csv", "Id, Name ,name,,X\n1,a,b,c,d\n2", true, true);

    // Names match without regard to case or outer blanks, and of two equal headers the first one
    // counts, so NAME is column 1 and not 2. An empty name finds nothing, even though column 3 has
    // an empty header.
    EXPECT_EQ(table.ResolveColumns({"NAME", " x ", "", "none"}), (std::vector{1, 4, -1, -1}));
    EXPECT_EQ(log.Count("csv some.csv has duplicate header: name"), 1);
    EXPECT_EQ(table.Get(table.Rows[0], "name", "?"), "a");
    // This row ends after its first cell, so the fallback stands in for the missing one.
    EXPECT_EQ(table.Get(table.Rows[1], "name", "?"), "?");
    EXPECT_FALSE(table.TryGet(table.Rows[1], "x"));
}

TEST(Csv, AFileNameFromOutsideStaysInItsFolder) {
    rt::Log::Capture log;
    EXPECT_EQ(FileName("gamedata/{0}/scenes{1}.csv", "B", 12), "gamedata/B/scenes12.csv");
    for (const char* part : {"../B", "a/b", "..", "a\\b", "C:"}) {
        SCOPED_TRACE(part);
        // Each part has to bring exactly one refusal of its own.
        log.Clear();
        EXPECT_FALSE(IsCsvExist(FileName("gamedata/{0}/clubs.csv", part)));
        EXPECT_EQ(log.Count("Refused"), 1);
    }
}

TEST(Csv, ABadCellIsNamedWithFileRowAndColumn) {
    const rt::TemporaryFolder folder;
    std::filesystem::create_directories(folder.path + "/Assets/GameData/excels");
    std::ofstream(folder.path + "/Assets/GameData/excels/prices.csv") << "item,price\nball,3\nboots,3.5x\n";
    rt::Folders::SetData(folder.path);

    int sum = 0;
    try {
        for (const TableRow row : TableFile("prices.csv")) sum += row.NeedInt(1);
        FAIL() << "took 3.5x as a number";
    } catch (const rt::DataError& error) {
        const std::string text = error.what();
        for (const char* part : {"prices.csv", "3", "1 (price)", "3.5x"})
            EXPECT_NE(text.find(part), text.npos) << text;
    }
    // Rows are converted one at a time, so the 3 from the good row was added before the bad one
    // threw. A caller that collects values may be left with part of a table.
    EXPECT_EQ(sum, 3);
    EXPECT_THROW(ReadCsv("none.csv", true), rt::DataError);
}
