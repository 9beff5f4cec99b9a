#include <algorithm>
#include <cmath>
#include <cstdio>
#include <deque>
#include <map>
#include <span>
#include <vector>

#include "tools/measure/football_bench/LevelRows.h"
#include "tools/measure/football_bench/Measures.h"
#include "tools/measure/football_bench/Promises.h"
#include "tools/measure/football_bench/Trials.h"

// Sets the word `harder` where a level breaks the career's promises. All others stay as they are: a second
// run changes next to nothing, and after a stop it goes on where it was.

using bots::Habit;

namespace {

// A level doesn't get harder evenly: suddenly a defender reaches the pass that he has always missed. And the
// game shifts its opponents by how the player fares. So those a step better and worse count, too.
constexpr int Weakest = -30, Best = 24;   // tenths of `harder`. Beyond them no man gets any worse or better
constexpr int Step = 3;
constexpr int Shortlist = 5;
constexpr double LevelRoom = 10, MeanRoom = 2;   // percent, of the plain player
constexpr int Rounds = 60;

/// A level, and all that has been tried of it.
class Tuned {
public:
    Tuned(const CareerLevel& level, int harder) : level(level), harder(harder), wanted(LevelWins(level)) {}

    double Wins() { return Against(harder).Wins(Habit::Plain, Rounds); }
    double Off() { return OffAgainst(harder, Rounds); }

    void Check() {
        Trials& trials = Against(harder);
        isRight = HoldsFloors(harder) && trials.WinsAtLeast(Habit::Plain, wanted - LevelRoom) &&
                  !trials.WinsAtLeast(Habit::Plain, wanted + LevelRoom);
        Wins();
    }

    /// Finds the opponents against whom the plain player wins what he should, and everybody his floor.
    void Set() {
        std::vector<int> choices;
        for (int opponents = Weakest; opponents <= Best; opponents += Step) choices.push_back(opponents);
        SortByOff(choices, Rounds / 3);
        SortByOff(std::span(choices).first(Shortlist), Rounds);
        const auto found =
            std::ranges::find_if(choices, [&](int opponents) { return HoldsFloors(opponents); });
        isSet = true;
        isRight = found != choices.end();
        harder = isRight ? *found : Weakest;
    }

    const CareerLevel& level;
    int harder;   // tenths
    const double wanted;
    bool isRight = false, isSet = false;

private:
    Trials& Against(int opponents) {
        const auto known = tried.find(opponents);
        if (known != tried.end()) return known->second;
        CareerLevel changed = level;
        changed.setup.keys.match_difficulty = static_cast<float>(opponents) / 10;
        return tried.try_emplace(opponents, std::move(changed), Seeds::Tuner).first->second;
    }
    double OffAgainst(int opponents, int rounds) {
        return Against(opponents).Wins(Habit::Plain, rounds) - wanted;
    }
    void SortByOff(std::span<int> choices, int rounds) {
        std::ranges::sort(choices, {}, [&](int opponents) {
            return 2 * std::fabs(OffAgainst(opponents, rounds)) +
                   std::fabs(OffAgainst(opponents - Step, rounds)) +
                   std::fabs(OffAgainst(opponents + Step, rounds));
        });
    }

    bool HoldsFloors(int opponents) {
        for (const auto& [habit, percent] : FloorsOf(level))
            for (const int each : {opponents, opponents + Step, opponents - Step})
                if (!Against(each).WinsAtLeast(habit, percent)) return false;
        return true;
    }

    std::map<int, Trials> tried;   // by their `harder`
};

using Group = std::vector<Tuned*>;

void OnEach(const Group& group, void (Tuned::*work)()) {
    OnAllCores(static_cast<int>(group.size()), [&](int place) { (group[place]->*work)(); });
}

/// Of matches that are meant to be alike: those farthest off, until the others are right on average.
Group Farthest(Group group) {
    Group farthest;
    double off = 0;
    for (Tuned* one : group) off += one->Off() / static_cast<double>(group.size());
    const double side = off > 0 ? 1 : -1;
    std::ranges::sort(group, std::greater(), [&](Tuned* one) { return side * one->Off(); });
    for (Tuned* one : group) {
        if (side * off < MeanRoom || side * one->Off() <= 0) break;
        if (one->isSet) continue;
        farthest.push_back(one);
        off -= one->Off() / static_cast<double>(group.size());
    }
    return farthest;
}

class Season {
public:
    explicit Season(int number, LevelRows& list) : list(list) {
        for (const CareerLevel& level : CareerLevels())
            if (level.season == number && IsOfMatch(level)) levels.emplace_back(level, list.Harder(level.id));
    }

    void Set() {
        OnEach(Those([](const Tuned&) { return true; }), &Tuned::Check);
        for (Group next = Next(); !next.empty(); next = Next()) {
            OnEach(next, &Tuned::Set);
            for (Tuned* one : next) Keep(*one);
            list.Write();
        }
    }

    /// True if there are right opponents for every level.
    bool IsRight() const { return std::ranges::all_of(levels, &Tuned::isRight); }

private:
    template <class Choice>
    Group Those(Choice isMeant) {
        Group those;
        for (Tuned& one : levels)
            if (isMeant(one)) those.push_back(&one);
        return those;
    }

    Group Next() {
        Group next = Those([](const Tuned& one) { return !one.isRight && !one.isSet; });
        for (int hard = 0; next.empty() && hard <= 2; ++hard)
            next = Farthest(Those([=](const Tuned& one) { return one.level.hard == hard; }));
        return next;
    }

    void Keep(Tuned& one) {
        const int before = list.Harder(one.level.id);
        one.harder = list.SetHarder(one.level.id, one.harder);
        std::printf("%5d %-24s %4.1f to %4.1f   plain wins %3.0f of %3.0f%s\n", one.level.id,
                    one.level.situation.c_str(), before / 10., one.harder / 10., one.Wins(), one.wanted,
                    one.isRight ? "" : "   ! no opponents are weak enough");
        std::fflush(stdout);
    }

    LevelRows& list;
    std::deque<Tuned> levels;
};

}   // namespace

bool TuneLevels(int firstSeason, int lastSeason) {
    LevelRows list;
    bool isRight = true;
    for (int number = firstSeason; number <= std::min(lastSeason, CareerLevels().back().season); ++number) {
        std::printf("\nseason %d\n", number);
        Season season(number, list);
        season.Set();
        isRight &= season.IsRight();
    }
    std::printf("\nNow build the target `content`, and let `ladder` judge it.\n");
    return isRight;
}
