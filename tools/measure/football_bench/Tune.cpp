#include <algorithm>
#include <cmath>
#include <cstdio>
#include <deque>
#include <functional>
#include <iterator>
#include <map>
#include <mutex>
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
constexpr int Step = 3, Shortlist = 5;
constexpr double LevelRoom = 10, MeanRoom = 2;   // percent, of the plain player
constexpr double Spare = 3;                      // percent above a floor, or bad luck breaks it

/// A level, and all that has been tried of it.
class Tuned {
public:
    Tuned(const CareerLevel& level, int harder)
        : level(level),
          harder(harder),
          wanted(LevelWins(level)),
          written(harder),
          rounds(!level.match      ? 40
                 : level.hard == 2 ? 200
                                   : 100) {}

    double Wins() { return Against(harder).Wins(Habit::Plain, rounds); }
    double Off() { return Wins() - wanted; }

    void Check() { isRight = (!level.match || std::fabs(Off()) <= LevelRoom) && HoldsFloors(harder); }

    /// Finds the opponents against whom the plain player wins what he should, and everybody his floor.
    void Set() {
        std::vector<int> choices;
        for (int opponents = Weakest; opponents <= Best; opponents += Step) choices.push_back(opponents);
        SortByMiss(choices, 20);
        SortByMiss(std::span(choices).first(Shortlist), 60);
        const auto found =
            std::ranges::find_if(choices, [&](int opponents) { return HoldsFloors(opponents); });
        isSet = true;
        isRight = found != choices.end();
        harder = isRight ? Refined(*found) : Weakest;
        Wins();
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
        changed.setup.keys.match_difficulty += static_cast<float>(opponents - written) / 10;
        return tried.try_emplace(opponents, std::move(changed), Seeds::Tuner).first->second;
    }
    /// How far the plain player is from what he should win, in so many tries.
    double Miss(int opponents, int tries) {
        return std::fabs(Against(opponents).Wins(Habit::Plain, tries) - wanted);
    }
    void SortByMiss(std::span<int> choices, int tries) {
        std::ranges::sort(choices, {}, [&](int opponents) {
            return 2 * Miss(opponents, tries) + Miss(opponents - Step, tries) + Miss(opponents + Step, tries);
        });
    }

    /// Where a level gets harder steeply, a tenth counts.
    int Refined(int found) {
        std::vector<int> choices;
        for (int opponents = found - Step + 1; opponents < found + Step; ++opponents)
            choices.push_back(opponents);
        std::ranges::sort(choices, {}, [&](int opponents) { return Miss(opponents, rounds); });
        return *std::ranges::find_if(choices, [&](int opponents) { return HoldsFloors(opponents); });
    }

    /// And is no edge of a cliff: against those a step better the plain player still wins half as often.
    bool HoldsFloors(int opponents) {
        const double wins = Against(opponents).Wins(Habit::Plain, rounds);
        return Against(opponents + Step).WinsAtLeast(Habit::Plain, wins / 2) &&
               std::ranges::all_of(FloorsOf(level), [&](const Floor& floor) {
                   return Against(opponents).WinsAtLeast(floor.habit, floor.percent + Spare) &&
                          Against(opponents + Step).WinsAtLeast(floor.habit, floor.percent) &&
                          Against(opponents - Step).WinsAtLeast(floor.habit, floor.percent);
               });
    }

    const int written;             // the `harder` that the level has been built with
    const int rounds;              // more for marked levels: they are few
    std::map<int, Trials> tried;   // by their `harder`
};

using Group = std::vector<Tuned*>;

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

class Tuner {
public:
    Tuner(int firstSeason, int lastSeason) : events(EventsWithin(firstSeason, lastSeason)) {
        for (const CareerLevel& level : CareerLevels())
            if (IsOfMatch(level) && level.season >= firstSeason && level.season <= lastSeason)
                levels.emplace_back(level, list.Harder(level.id));
        for (const SideEvent* event : events)
            for (const CareerLevel& level : event->levels) levels.emplace_back(level, list.Harder(level.id));
    }

    /// False if no opponents are right for some level.
    bool Run() {
        std::printf("looking at %zu levels\n", levels.size());
        std::fflush(stdout);
        OnEach(Those([](const Tuned&) { return true; }), [](Tuned& one) { one.Check(); });
        for (Group next = Next(); !next.empty(); next = Next()) {
            std::printf("\nsetting %zu of them\n", next.size());
            OnEach(next, [this](Tuned& one) {
                one.Set();
                Keep(one);
            });
        }
        return std::ranges::all_of(levels, &Tuned::isRight);
    }

private:
    template <class Choice>
    Group Those(Choice isMeant) {
        Group those;
        for (Tuned& one : levels)
            if (isMeant(one)) those.push_back(&one);
        return those;
    }

    static void OnEach(const Group& group, const std::function<void(Tuned&)>& work) {
        OnAllCores(static_cast<int>(group.size()), [&](int place) { work(*group[place]); });
    }

    /// First those that break a promise, then what the seasons still lack on average.
    Group Next() {
        Group next = Those([](const Tuned& one) { return !one.isRight && !one.isSet; });
        if (!next.empty()) return next;
        for (int season = 1; season <= CareerLevels().back().season; ++season)
            for (int hard = 0; hard <= 2; ++hard)
                std::ranges::copy(Farthest(Those([=](const Tuned& one) {
                                      return one.level.season == season && one.level.hard == hard;
                                  })),
                                  std::back_inserter(next));
        for (const SideEvent* event : events) {
            const Group guests = Those([=](const Tuned& one) { return event->Has(one.level); });
            double off = 0;
            for (Tuned* one : guests) off += one->Off();
            if (off < 0) std::ranges::copy(Farthest(guests), std::back_inserter(next));   // easy may it be
        }
        return next;
    }

    /// At once, so that a stop loses nothing.
    void Keep(Tuned& one) {
        const std::lock_guard lock(mutex);
        const int before = list.Harder(one.level.id);
        one.harder = list.SetHarder(one.level.id, one.harder);
        list.Write();
        std::printf("%5d %-24s %4.1f to %4.1f   plain wins %3.0f of %3.0f%s\n", one.level.id,
                    one.level.situation.c_str(), before / 10., one.harder / 10., one.Wins(), one.wanted,
                    one.isRight ? "" : "   ! no opponents are weak enough");
        std::fflush(stdout);
    }

    std::vector<const SideEvent*> events;
    LevelRows list;
    std::mutex mutex;
    std::deque<Tuned> levels;
};

}   // namespace

bool TuneLevels(int firstSeason, int lastSeason) {
    const bool isRight = Tuner(firstSeason, lastSeason).Run();
    std::printf("\nNow build the target `content`, and let `ladder` judge it.\n");
    return isRight;
}
