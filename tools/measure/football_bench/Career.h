#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "football/Match.h"
#include "game/engine/ScoreGates.h"
#include "tools/common/bots/Bots.h"

/// The levels that ship, as the game starts them, played by the bots. They come from the built content.

struct CareerLevel {
    int id = 0;
    std::string situation;
    football::Setup setup;
    std::optional<ScoreGates> gates;     // when the goal has to be opened first
    std::vector<football::Vec3> stars;   // those that it puts on the pitch or into the goal

    // Of its match, if it has one
    int match = 0, season = 0;
    int hard = 0;   // as the map marks it: 0 to 2
    bool isTraining = false, isShootOut = false;
};

/// Any playable level, without what its match adds. Main thread.
CareerLevel ShippedLevel(int id);

/// Those of the career, in its order, without the penalties to save. The first call belongs to the main
/// thread.
std::span<const CareerLevel> CareerLevels();

/// Matches beside the career, against the opponents that they have there.
struct SideEvent {
    const char* name;
    int opensAfter = 0;   // match of the career
    std::vector<CareerLevel> levels;

    bool Has(const CareerLevel& level) const;
};
/// The daily challenge first. The first call belongs to the main thread.
std::span<const SideEvent> SideEvents();

/// As its match has it, if it has one.
CareerLevel LevelAsPlayed(int id);

/// Who looks on while a round is played.
struct Onlooker {
    virtual ~Onlooker() = default;
    virtual void Asked(const football::Match&, const football::Reply&) {}
    virtual void Stepped(const football::Match&) {}
    virtual bool SeesAftermath() const { return true; }
};

/// Plays a level; true if it is won. It stops as soon as that is known, unless the onlooker wants more.
bool PlayRound(const CareerLevel& level, int seed, bots::Habit habit, Onlooker* onlooker = nullptr);
/// The same for who has something else in mind.
using Chooser = std::function<football::Reply(const bots::Sight&, bots::Dice&)>;
bool PlayRound(const CareerLevel& level, int seed, const Chooser& choose, Onlooker* onlooker = nullptr);

/// Calls `play` so many times for each level, on two threads. "11019/1911" names level and seed.
void ForEachRound(std::span<const CareerLevel> levels, int rounds,
                  const std::function<void(const CareerLevel&, int seed)>& play);

/// Calls `work` with 0 to `jobs` - 1, on all processors that it may use: `taskset -c 0,1` leaves the others
/// alone.
void OnAllCores(int jobs, const std::function<void(int job)>& work);
