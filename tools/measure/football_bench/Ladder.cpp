/*
 * Lets bots of several habits play the career's levels and side events and checks how often they
 * win. Play does the costly work in parallel and leaves the results in each level's Trials; Print
 * then reads them, prints the tables and gathers the breaches as text. Holds looks at these
 * breaches, so it tells something only after Play and Print, the order that PrintLadder keeps.
 */
#include <cmath>
#include <cstdio>
#include <deque>
#include <map>
#include <ranges>
#include <set>

#include "runtime/core/Format.h"
#include "tools/measure/football_bench/Measures.h"
#include "tools/measure/football_bench/Promises.h"
#include "tools/measure/football_bench/Trials.h"

// How the career gets harder. Nobody meets a wall, and a beginner wins his first evening. The plain player
// wins less with each season and least where the map warns him, and whoever doesn't think wins less than he.
// What lies beside the career is no harder than the matches among which it opens.

using bots::Habit;

namespace {

constexpr double SeasonRoom = 5;   // percent
constexpr int SkilfulTries = 16;

struct Beginning {
    int first, last;   // match
    double wins;       // percent, of the novice
};
// In order of matches: Play reads the last entry's end, 12, as the limit for its long novice
// trials.
constexpr Beginning Beginnings[] = {{1, 8, 68}, {9, 12, 45}};
// Four times the rounds halve the Luck of a mean.
constexpr int FewLevels = 4;   // so many times the rounds, where a promise is about few levels

constexpr Habit Guests[] = {Habit::Plain, Habit::Sloppy, Habit::Novice};   // of the events

// One level with what was found out about it. It refers to the level and doesn't copy it, and
// trials is built from that reference, so level must stay declared first.
struct Judged {
    explicit Judged(const CareerLevel& level) : level(level) {}

    const CareerLevel& level;
    Trials trials{level, Seeds::Judge};
    std::vector<Floor> broken;
    double skilful = 0;
    bool isStuck = false;
};

/// Of the levels that belong together.
struct Mean {
    double sum = 0;
    int levels = 0;
    double Percent() const { return sum / std::max(levels, 1); }
    /// Two standard errors, when each level was played so often.
    double Luck(int rounds) const {
        // Four levels of 100 rounds at 50 % give 2 * sqrt(2500 / 400) = 5. At 0 or 100 % it is 0.
        return 2 * std::sqrt(Percent() * (100 - Percent()) / std::max(levels * rounds, 1));
    }
};

/// He is slow: he plays only until he has won twice, and every fourth time.
void PlaySkilful(Judged& judged) {
    judged.skilful = judged.trials.Wins(Habit::Skilful, 2);
    judged.isStuck = true;
    for (int tries = 2; judged.isStuck && tries <= SkilfulTries; ++tries) {
        const double wins = judged.trials.Wins(Habit::Skilful, tries);
        // wins * tries is 100 for each win, so this asks for two wins and a quarter of the tries.
        // Two of 8 will do; two of 9 are 22 %, and he plays on.
        judged.isStuck = wins < 25 || wins * tries < 2 * 100;
    }
}

class Ladder {
public:
    Ladder(int rounds, int firstSeason, int lastSeason)
        : rounds(rounds), events(EventsWithin(firstSeason, lastSeason)) {
        for (const CareerLevel& level : CareerLevels()) {
            if (level.season < firstSeason || level.season > lastSeason) continue;
            levels.emplace_back(level);
            seasons.insert(level.season);
        }
        // Before the events' levels join, which would spoil the comparison of sizes.
        isWhole = levels.size() == CareerLevels().size();
        for (const SideEvent* event : events)
            for (const CareerLevel& level : event->levels) levels.emplace_back(level);
    }

    void Play() {
        // Each call writes to its own Judged and only reads what the Ladder shares, so the calls
        // need no lock among them.
        OnAllCores(static_cast<int>(levels.size()), [this](int place) {
            Judged& judged = levels[place];
            if (IsOfMatch(judged.level)) {
                judged.trials.Wins(Habit::Plain, judged.level.hard == 2 ? FewLevels * rounds : rounds);
                judged.trials.Wins(Habit::Sloppy, rounds);
                // A third will do, as CheckThoughtless takes the mean over the matches of all
                // chosen seasons. Below 3 rounds nothing is left of it.
                for (const Thoughtless& one : ThoughtlessHabits()) judged.trials.Wins(one.habit, rounds / 3);
            }
            if (judged.level.match && judged.level.match <= std::end(Beginnings)[-1].last)
                judged.trials.Wins(Habit::Novice, FewLevels * rounds);
            if (IsForGuests(judged.level))
                for (const Habit habit : Guests) judged.trials.Wins(habit, rounds / 3);
            // breaches is shared, so a broken floor waits in its own Judged until Print blames it
            // from a single thread.
            for (const Floor& floor : FloorsOf(judged.level))
                if (!judged.trials.WinsAtLeast(floor.habit, floor.percent)) judged.broken.push_back(floor);
            if (judged.level.match) PlaySkilful(judged);
        });
    }

    void Print() {
        std::printf("\nLevels won, in percent\n       %-36s\n", "plain, in matches");
        std::printf("season  all wanted  usual hard very  sloppy  worst lesson  skilful\n");
        for (const int season : seasons) PrintSeason(season);
        for (const Beginning& beginning : Beginnings) CheckBeginning(beginning);
        for (const Thoughtless& one : ThoughtlessHabits()) CheckThoughtless(one);
        for (const SideEvent* event : events) CheckEvent(*event);
        for (Judged& judged : levels) {
            for (const auto& [habit, percent] : judged.broken)
                Blame("level {0}: {1} wins {2:F0}, not {3:F0}", judged.level.id, bots::NameOf(habit),
                      judged.trials.Wins(habit), percent);
            if (judged.isStuck) Blame("level {0}: skilful does not win every fourth time", judged.level.id);
            // Runs for each level, so a match of several levels is checked several times; the set
            // keeps equal texts once.
            if (IsOfMatch(judged.level)) CheckMark(judged.level);
        }
        PrintNearest();
        for (const std::string& breach : breaches) std::printf("! %s\n", breach.c_str());
    }

    bool Holds() const { return breaches.empty(); }

private:
    template <class... Values>
    void Blame(const char* text, const Values&... values) {
        breaches.insert(rt::Format(text, values...));
    }

    template <class Choice>
    Mean Of(Habit habit, Choice isMeant) {
        Mean mean;
        // The comma keeps both sums under the if. Wins gets no number of rounds here: it relies on
        // those that Play asked for.
        for (Judged& judged : levels)
            if (isMeant(judged.level)) mean.sum += judged.trials.Wins(habit), ++mean.levels;
        return mean;
    }
    /// Matches of a season that the map marks like this.
    Mean Marked(int season, int hard) {
        return Of(Habit::Plain, [=](const CareerLevel& level) {
            return IsOfMatch(level) && level.season == season && level.hard == hard;
        });
    }

    void PrintSeason(int season) {
        const auto isOfSeason = [=](const CareerLevel& level) {
            return IsOfMatch(level) && level.season == season;
        };
        const double wins = Of(Habit::Plain, isOfSeason).Percent(), wanted = SeasonWins(season);
        if (std::fabs(wins - wanted) > SeasonRoom) Blame("season {0} is off the curve", season);
        std::printf("%6d %4.0f %6.0f  ", season, wins, wanted);
        Mean easier;
        for (int hard = 0; hard <= 2; ++hard) {
            const Mean mean = Marked(season, hard);
            std::printf("%5s", mean.levels ? rt::Format("{0:F0}", mean.Percent()).c_str() : "-");
            // An empty group leaves easier as it was, so very hard matches are compared with the
            // usual ones when there are no hard ones. Equal means are a breach too.
            if (!mean.levels) continue;
            if (easier.levels && mean.Percent() >= easier.Percent())
                Blame("season {0}: matches marked {1} are no harder than those below", season, hard);
            easier = mean;
        }
        double worstLesson = 100;
        // Of all the season's levels, without asking IsOfMatch as the plain and sloppy means do.
        Mean skilful;
        for (Judged& judged : levels) {
            if (judged.level.season != season) continue;
            skilful.sum += judged.skilful, ++skilful.levels;
            if (judged.level.isTraining)
                worstLesson = std::min(worstLesson, judged.trials.Wins(Habit::Sloppy));
        }
        std::printf("%8.0f %13.0f %8.0f\n", Of(Habit::Sloppy, isOfSeason).Percent(), worstLesson,
                    skilful.Percent());
    }

    /// Which levels a test should watch.
    void PrintNearest() {
        constexpr int Few = 6;
        // Sorted by the room above the floor, with negative room first; a multimap keeps levels
        // with equal room apart.
        std::multimap<double, std::string> nearest;
        for (Judged& judged : levels)
            for (const auto& [habit, percent] : FloorsOf(judged.level)) {
                const double wins = judged.trials.Wins(habit);
                nearest.emplace(wins - percent,
                                rt::Format("{0}: {1} wins {2:F0}, at least {3:F0}", judged.level.id,
                                           bots::NameOf(habit), wins, percent));
            }
        std::printf("nearest to a floor\n");
        for (const auto& [room, text] : nearest | std::views::take(Few)) std::printf("  %s\n", text.c_str());
    }

    void CheckBeginning(const Beginning& beginning) {
        const Mean mean = Of(Habit::Novice, [&](const CareerLevel& level) {
            return level.match >= beginning.first && level.match <= beginning.last;
        });
        if (!mean.levels) return;
        std::printf("novice, matches %d to %d: %.0f\n", beginning.first, beginning.last, mean.Percent());
        // Luck counts for him: with 100 rounds and 8 levels, a mean of 67 gets 1.7 on top and
        // passes 68, while 65 doesn't.
        if (mean.Percent() + mean.Luck(FewLevels * rounds) < beginning.wins)
            Blame("novice wins {0:F0} of matches {1} to {2}, not {3:F0}", mean.Percent(), beginning.first,
                  beginning.last, beginning.wins);
    }

    /// Where opponents are weak everybody wins: only all seasons together tell.
    void CheckThoughtless(const Thoughtless& one) {
        const double wins = Of(one.habit, IsOfMatch).Percent(), plain = Of(Habit::Plain, IsOfMatch).Percent();
        // printf reads up to a zero, so the names must end in one.
        std::printf("%s: %.0f, plain %.0f\n", bots::NameOf(one.habit).data(), wins, plain);
        if (isWhole && wins > plain - one.fewer)
            Blame("{0} wins nearly as often as plain", bots::NameOf(one.habit));
    }

    // Levels outside the matches, and the matches beside a chosen event, with which CheckEvent
    // compares it.
    bool IsForGuests(const CareerLevel& level) const {
        return !level.match || std::ranges::any_of(events, [&](const SideEvent* event) {
            return Neighbours(*event).Have(level);
        });
    }

    void CheckEvent(const SideEvent& event) {
        const Neighbours matches(event);
        std::printf("%s; matches %d to %d:", event.name, matches.first, matches.last);
        for (const Habit habit : Guests) {
            const Mean own = Of(habit, [&](const CareerLevel& level) { return event.Has(level); });
            const Mean near = Of(habit, [&](const CareerLevel& level) { return matches.Have(level); });
            std::printf("  %s %.0f; %.0f", bots::NameOf(habit).data(), own.Percent(), near.Percent());
            // Luck is granted to the event's side only. Without neighbours among the levels near
            // is 0 and nothing can be blamed.
            if (own.Percent() + own.Luck(rounds / 3) < near.Percent())
                Blame("{0}: {1} wins {2:F0}, but {3:F0} of matches {4} to {5}", event.name,
                      bots::NameOf(habit), own.Percent(), near.Percent(), matches.first, matches.last);
        }
        std::printf("\n");
    }

    /// A marked match is harder than its season's usual ones; no other is as hard as the marked ones.
    void CheckMark(const CareerLevel& level) {
        const Mean match = Of(Habit::Plain, [&](const CareerLevel& other) {
            return IsOfMatch(other) && other.match == level.match;
        });
        const double wins = match.Percent();
        // Three standard errors in all.
        const double luck = 1.5 * match.Luck(rounds);   // of 200 matches some lie two errors off
        const Mean usual = Marked(level.season, 0), marked = Marked(level.season, 1);
        // A marked match is blamed when it stays easier than the usual ones even with the luck
        // taken off: at usual 60 and luck 9, 68 passes and 70 doesn't. An unmarked one is blamed
        // when luck on top still leaves it below the matches marked 1, if there are any.
        if (level.hard ? wins - luck > usual.Percent() : marked.levels && wins + luck < marked.Percent())
            Blame("match {0} is marked {1}, but plain wins {2:F0}", level.match, level.hard, wins);
    }

    int rounds;
    std::vector<const SideEvent*> events;
    // The career's levels first, then those of the events. A deque doesn't move its elements as it
    // grows at the end.
    std::deque<Judged> levels;
    std::set<int> seasons;
    bool isWhole = false;   // not only some seasons
    std::set<std::string> breaches;
};

}   // namespace

bool PrintLadder(int rounds, int firstSeason, int lastSeason) {
    Ladder ladder(rounds, firstSeason, lastSeason);
    ladder.Play();
    ladder.Print();
    return ladder.Holds();
}
