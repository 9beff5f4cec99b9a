/*
 * Checks the season tables for repeated numbers, unknown clubs and missing sub clubs, then the
 * finals in the scene tables for a rank that fits the score. CheckSeasons finishes its own section
 * first and calls CheckSeasonRank for the second, which reads its tables afresh and shares no
 * state with it.
 */
#include "game/devtools/checker/CheckToolsUtil.h"

#include <algorithm>
#include <set>

#include "game/devtools/checker/CheckTables.h"
#include "game/gamedata/career/Club.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

using namespace checker;

namespace {

constexpr std::string_view clubTiers[] = {"L4T4", "L4T3", "L4T2", "L3T3", "L3T2", "L2T3", "L1T3"};

/// The transfer finds a club for it.
bool IsPlaceholder(const std::string& offer) {
    // These offers name no fixed club, so they must not be looked up in clubs.csv. An empty offer
    // counts as one of them, and the tiers have to match exactly.
    return offer.empty() || offer == "Mother_Club" || offer.starts_with("Mother_League") ||
           offer == "History_Club" || offer == "Current_League" || std::ranges::count(clubTiers, offer) > 0;
}

}   // namespace

CheckToolsUtil::Report CheckToolsUtil::CheckSeasons() {
    const auto tables = ListTables(planFolder, "seasons", {"legendary", "-1"});
    const auto clubs = PZ::GameData::ReadClubs(planFolder + "clubs.csv");
    Section report;
    for (const std::string& table : tables) {
        const std::string variant = VariantOf(table, "seasons");
        for (const Row& row : RowsOf(table)) {
            for (const int column : {9, 10}) {
                std::set<int> numbers;
                // starts_with yields 1 or 0, so just a leading 'L' is cut off: "L5" and "5" are
                // the same number, and "L5|5" is reported. The set is new for each column, so
                // columns 9 and 10 may share numbers.
                for (const std::string& item : rt::Split(Cell(row, column), '|'))
                    if (const int number = rt::ToInt(item.substr(item.starts_with('L')));
                        !numbers.insert(number).second)
                        report.Add("Season {0} {1}Number {2} repeated in seasons{3}!\n", row[0],
                                   column == 10 ? "Nation" : "", number, variant);
            }
            for (size_t column = 1; column <= 7; ++column)
                if (!IsPlaceholder(row[column]) &&
                    std::ranges::count(clubs, row[column], &PZ::GameData::Club::Id) == 0)
                    report.Add("club wrong in season {0},{1}\n", FileNameOf(table), row[column]);
            // Column 7 may be empty only in season 1; the loop above lets an empty cell pass.
            if (row[7].empty() && row[0] != "1")
                report.Add("Season {0} dont have SubClub in seasons{1}!\n", row[0], variant);
        }
    }
    const std::string seasons = report.Finish();
    rt::Log::Info("finish seasons checking!");
    return {seasons, CheckSeasonRank()};
}

std::string CheckToolsUtil::CheckSeasonRank() {
    Section report;
    for (const std::string& table : ListTables(planFolder, "scenes")) {
        const std::string variant = VariantOf(table, "scenes");
        const int shift = ShiftOf(variant);
        for (const Row& row : RowsOf(table)) {
            // The three numbers are parsed before the stage is looked at, so they go through
            // Strict in every row, not only in finals.
            const int rank = Strict(Cell(row, 10 + shift));
            const int own = Strict(Cell(row, 11 + shift)), other = Strict(Cell(row, 12 + shift));
            if (Cell(row, 8 + shift) != "CompName_Final") continue;
            // A final needs a winner, so a draw is reported whatever the rank. Otherwise 2:1
            // requires rank 1, and 1:2 requires rank 0.
            if (own == other)
                report.Add("Scene {0} score is same in scenes{1}!\n", row[0], variant);
            else if (rank != (own > other ? 1 : 0))
                report.Add("Scene {0} rank is incorrect in scenes{1}!\n", row[0], variant);
        }
    }
    const std::string section = report.Finish();
    rt::Log::Info("finish Season rank checking!");
    return section;
}
