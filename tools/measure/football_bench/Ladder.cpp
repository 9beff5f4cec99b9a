#include <cmath>
#include <cstdio>
#include <set>

#include "runtime/core/Format.h"
#include "tools/measure/football_bench/Career.h"
#include "tools/measure/football_bench/Measures.h"
#include "tools/measure/football_bench/Tally.h"

// How the career gets harder. A beginner wins his lessons, the plain player wins less with each season and
// least where the map warns him, and a skilful one is never stuck.

using bots::Habit;

namespace {

constexpr double FirstSeasonWins = 70, TenthSeasonWins = 40, SeasonRoom = 5;   // percent, of the plain player
constexpr double FirstLessonsWins = 80, LessonWins = 65;                       // of the sloppy one
constexpr int FirstLessons = 3;
constexpr int LessonRounds = 4;   // times as many: each stands alone
constexpr int SkilfulTries = 16;

std::string SeasonKey(int season, int hard) {
    return rt::Format("season {0} {1}", season, hard);
}

/// Two standard errors, in percent.
double Luck(const Tally::Share& share) {
    return 2 * std::sqrt(share.Percent() * (100 - share.Percent()) / std::max(share.cases, 1L));
}

/// He is slow: he plays only until he has won twice, and every fourth time.
bool SkilfulWins(const CareerLevel& level, int seed, Tally& tally) {
    for (int won = 0, tries = 1; tries <= SkilfulTries; ++tries) {
        const bool wins = PlayRound(level, seed + tries, Habit::Skilful);
        if (tries <= 2) tally.Add(rt::Format("skilful {0}", level.season), wins);
        won += wins;
        if (won >= 2 && 4 * won >= tries) return true;
    }
    return false;
}

class Ladder {
public:
    Ladder(int firstSeason, int lastSeason) {
        for (const CareerLevel& level : CareerLevels()) {
            if (level.season < firstSeason || level.season > lastSeason) continue;
            all.push_back(level);
            seasons.insert(level.season);
            if (!level.isShootOut) (level.isTraining ? lessons : matches).push_back(level);
        }
    }

    void Play(int rounds) {
        ForEachRound(lessons, LessonRounds * rounds, [&](const CareerLevel& level, int seed) {
            tally.Add(rt::Format("match {0}", level.match), PlayRound(level, seed, Habit::Sloppy));
        });
        ForEachRound(matches, rounds, [&](const CareerLevel& level, int seed) {
            const bool won = PlayRound(level, seed, Habit::Plain);
            for (const std::string& key :
                 {rt::Format("season {0}", level.season), SeasonKey(level.season, level.hard),
                  rt::Format("match {0}", level.match)})
                tally.Add(key, won);
        });
        ForEachRound(all, 1, [&](const CareerLevel& level, int seed) {
            tally.Add(rt::Format("stuck {0}", level.id), !SkilfulWins(level, seed, tally));
        });
    }

    void Print() {
        std::printf("\nLevels won, in percent\n       %-36s %-16s\n", "plain, in matches", "sloppy");
        std::printf("season  all wanted  usual hard very  worst lesson  skilful\n");
        for (const int season : seasons) PrintSeason(season);
        for (const CareerLevel& level : lessons) {
            const double wins = Match(level).Percent();
            if (level.match <= FirstLessons) std::printf("sloppy in match %d: %.0f\n", level.match, wins);
            if (wins < (level.match <= FirstLessons ? FirstLessonsWins : LessonWins))
                breaches.insert(rt::Format("level {0}: sloppy wins only {1:F0}", level.id, wins));
        }
        for (const CareerLevel& level : matches) CheckMark(level);
        for (const CareerLevel& level : all)
            if (tally.Of(rt::Format("stuck {0}", level.id)).hits)
                breaches.insert(rt::Format("level {0}: skilful does not win every fourth time", level.id));
        for (const std::string& breach : breaches) std::printf("! %s\n", breach.c_str());
    }

    bool Holds() const { return breaches.empty(); }

private:
    Tally::Share Match(const CareerLevel& level) const {
        return tally.Of(rt::Format("match {0}", level.match));
    }

    void PrintSeason(int season) {
        const double wins = tally.Of(rt::Format("season {0}", season)).Percent();
        const double wanted = FirstSeasonWins + (TenthSeasonWins - FirstSeasonWins) * (season - 1) / 9;
        if (std::fabs(wins - wanted) > SeasonRoom)
            breaches.insert(rt::Format("season {0} is off the curve", season));
        std::printf("%6d %4.0f %6.0f  ", season, wins, wanted);
        for (int hard = 0; hard <= 2; ++hard) {
            const Tally::Share share = tally.Of(SeasonKey(season, hard));
            std::printf("%5s", share.cases ? rt::Format("{0:F0}", share.Percent()).c_str() : "-");
        }
        double worst = 100;
        for (const CareerLevel& level : lessons)
            if (level.season == season) worst = std::min(worst, Match(level).Percent());
        std::printf(" %13.0f %8.0f\n", worst, tally.Of(rt::Format("skilful {0}", season)).Percent());
    }

    /// A marked match is harder than its season's usual ones; no other is as hard as the marked ones.
    void CheckMark(const CareerLevel& level) {
        const Tally::Share match = Match(level), marked = tally.Of(SeasonKey(level.season, 1));
        const bool isWrong =
            level.hard ? match.Percent() - Luck(match) > tally.Of(SeasonKey(level.season, 0)).Percent()
                       : marked.cases && match.Percent() + Luck(match) < marked.Percent();
        if (isWrong)
            breaches.insert(rt::Format("match {0} is marked {1}, but plain wins {2:F0}", level.match,
                                       level.hard, match.Percent()));
    }

    std::vector<CareerLevel> all, lessons, matches;
    std::set<int> seasons;
    Tally tally;
    std::set<std::string> breaches;
};

}   // namespace

bool PrintLadder(int rounds, int firstSeason, int lastSeason) {
    Ladder ladder(firstSeason, lastSeason);
    ladder.Play(rounds);
    ladder.Print();
    return ladder.Holds();
}
