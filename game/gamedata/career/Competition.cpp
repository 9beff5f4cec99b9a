/*
 * Turns rows of four CSV tables into records, one for each row and in the same order. The readers
 * append an empty record and fill it by column number, so the code and the tables must change
 * their columns together. A legendary competition row also passes through ReadResult, which
 * unpacks one cell into a scene's date, goals and scores.
 */
#include "game/gamedata/career/Competition.h"

#include "game/foundation/data/Numbers.h"
#include "runtime/core/Text.h"

namespace PZ::GameData {
namespace {

using Common::Util::TableFile;
using Common::Util::TableRow;

/// "date|minute-own-other|...", scores after each goal. Goals of the opponent only move the score.
void ReadResult(LegendaryScene& scene, const TableRow& row, int column) {
    // The scene starts at 0-0. After the date, "10-1-0|20-1-1|80-2-1" gives Times 10 and 80,
    // MyLevelScores 1 and 2, OppoLevelScores 0 and 1, and a final score of 2-1.
    const auto parts = row.List(column);
    scene.Date = parts[0];
    for (size_t i = 1; i < parts.size(); ++i) {
        const auto goal = rt::Split(parts[i], '-');
        int minute, own, other;
        if (goal.size() != 3 || !Common::IntUS::TryParse(goal[0], minute) ||
            !Common::IntUS::TryParse(goal[1], own) || !Common::IntUS::TryParse(goal[2], other))
            row.Fail(column, "a goal is minute-own-other, not '" + parts[i] + "'");
        // Compares with the score before this goal, so it must come before MyScore is updated.
        if (own > scene.MyScore) {
            scene.Times.push_back(minute);
            scene.MyLevelScores.push_back(own);
            scene.OppoLevelScores.push_back(other);
        }
        scene.MyScore = own;
        scene.OppoScore = other;
    }
}

}   // namespace

std::vector<Competition> ReadCompetitions(const std::string& file) {
    std::vector<Competition> competitions;
    for (const TableRow row : TableFile(file)) {
        Competition& competition = competitions.emplace_back();
        competition.Id = row.NeedText(0);
        competition.NameStr = row.Text(1);
        competition.LeagueCupCompetitionId = row.Text(2);
        competition.ChampionCupCompetitionId = row.Text(3);
        // Clubs fill the rest of the row. Empty cells are dropped and later clubs move up: with
        // column 5 empty, the club in column 6 gets place 1, not 2.
        for (int column = 4; row.Has(column); ++column)
            if (!row.Text(column).empty()) competition.Clubs.push_back(row.Text(column));
    }
    return competitions;
}

std::vector<CompetitionColor> ReadCompetitionColors(const std::string& file) {
    std::vector<CompetitionColor> all;
    for (const TableRow row : TableFile(file)) {
        CompetitionColor& colors = all.emplace_back();
        colors.CompId = row.NeedText(0);
        int column = 1;
        // Takes columns 1 to 19 in the order of eCompetitionColor, which leaves `column` at 20 for
        // the stadium colors.
        for (rt::Color& color : colors.Colors) color = row.NeedColor(column++);
        for (; column <= 23; ++column)
            if (!row.TextIfAny(column).empty()) colors.StadiumColors.push_back(row.NeedColor(column));
    }
    return all;
}

std::vector<LegendaryCompetition> ReadLegendaryCompetitions(const std::string& file) {
    std::vector<LegendaryCompetition> competitions;
    for (const TableRow row : TableFile(file)) {
        LegendaryCompetition& competition = competitions.emplace_back();
        competition.CompId = row.Text(0);
        competition.NameStr = row.Text(1);
        competition.ClubId = row.Text(2);
        // Stage 0 has its opponent in column 3 and its result in column 4; Final, stage 6, has 15
        // and 16. A stage without an opponent adds no scene, so a place in Schedules equals the
        // stage only if no earlier stage was left out.
        for (int stage = 0; stage < LegendarySchedule::Count; ++stage) {
            const int column = 3 + 2 * stage;
            if (row.Text(column).empty()) continue;
            LegendaryScene& scene = competition.Schedules.emplace_back();
            scene.Club = row.Text(column);
            ReadResult(scene, row, column + 1);
        }
    }
    return competitions;
}

std::vector<LegendarySeason> ReadLegendarySeasons(const std::string& file) {
    std::vector<LegendarySeason> seasons;
    for (const TableRow row : TableFile(file)) {
        LegendarySeason& season = seasons.emplace_back();
        season.Id = row.Int(0);
        season.CompId = row.Text(1);
        season.Type = NeedEnum<LegendaryType>(row, 2);
        for (int choice = 0; choice < 4; ++choice) season.ClubChoices[choice] = row.Text(3 + choice);
    }
    return seasons;
}

}   // namespace PZ::GameData
