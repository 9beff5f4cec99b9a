/*
 * Holds the rows of the level table in memory, lets one word of a variant be read and changed
 * there, and writes the whole table back. The file stays as it was until Write.
 */
#include "tools/measure/football_bench/LevelRows.h"

#include <algorithm>

#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/core/Text.h"

namespace {

constexpr const char* File = SOURCE_DIR "/assets/situations/levels.csv";
constexpr std::string_view Word = "harder=";

// Drops the old word and puts the new one last: 3 becomes harder=0.3, and 0 leaves no such word at
// all.
std::string WithHarder(const std::string& variant, int harder) {
    std::string changed;
    for (const std::string& word : rt::Split(variant, ' '))
        if (!word.empty() && !word.starts_with(Word)) changed += word + " ";
    if (harder) changed += std::string(Word) + rt::ToText(static_cast<float>(harder) / 10);
    return std::string(rt::Trim(changed));
}

}   // namespace

LevelRows::LevelRows() {
    const std::vector<std::string> lines = rt::Split(rt::Files::Read(File).value_or(""), '\n');
    head = lines.front();
    for (const std::string& line : lines) {
        const std::vector<std::string> cells = rt::Split(line, ',');
        // Four cells with a number first make a row. Write puts back these and the head, nothing
        // else.
        if (Row row; cells.size() == 4 && rt::TryParse(cells[0], row.id))
            rows.push_back({row.id, cells[1], cells[2], cells[3]});
    }
}

int LevelRows::Harder(int id) const {
    // Rounded, since ten times a float such as 0.3 need not be exactly 3.
    for (const std::string& word : rt::Split(Of(id).variant, ' '))
        if (word.starts_with(Word)) return rt::RoundToInt(10 * rt::ParseFloat(word.substr(Word.size())));
    return 0;
}

int LevelRows::SetHarder(int id, int harder) {
    const auto changed = std::ranges::find(rows, id, &Row::id);
    const auto isTaken = [&](const std::string& variant) {
        return std::ranges::any_of(rows, [&](const Row& row) {
            return row.id != id && !row.match.empty() && row.situation == changed->situation &&
                   row.variant == variant;
        });
    };
    // Goes down a tenth at a time, past 0 if need be, until no other row with a match has the same
    // situation and variant text. If 0.5 is taken, 5 becomes 4.
    std::string variant = WithHarder(changed->variant, harder);
    while (isTaken(variant)) variant = WithHarder(variant, --harder);
    changed->variant = variant;
    return harder;
}

void LevelRows::Write() const {
    std::string text = head + "\n";
    for (const Row& row : rows)
        text += std::to_string(row.id) + "," + row.match + "," + row.situation + "," + row.variant + "\n";
    if (!rt::Files::Write(File, text)) throw rt::Error("cannot write " + std::string(File));
}

const LevelRows::Row& LevelRows::Of(int id) const {
    const auto row = std::ranges::find(rows, id, &Row::id);
    if (row == rows.end()) throw rt::Error("levels.csv has no row " + std::to_string(id));
    return *row;
}
