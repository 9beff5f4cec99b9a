#pragma once

#include <functional>
#include <span>
#include <string>

#include "football/Match.h"
#include "tools/common/bots/Bots.h"

/// The levels that ship, as the game starts them, played by the bots. They come from the built content.

struct CareerLevel {
    int id = 0;
    int match = 0;
    std::string situation;
    football::Setup setup;
};

/// Any playable level. Main thread.
football::Setup ShippedLevel(int id);

/// Those of the career, in its order. The first call belongs to the main thread.
std::span<const CareerLevel> CareerLevels();

/// Who looks on while a round is played.
struct Onlooker {
    virtual ~Onlooker() = default;
    virtual void Asked(const football::Match&, const football::Reply&) {}
    virtual void Stepped(const football::Match&) {}
};

/// Plays a level; true if it is won. Without an onlooker it stops as soon as that is known.
bool PlayRound(football::Setup setup, int seed, bots::Habit habit, Onlooker* onlooker = nullptr);

/// Calls `play` so many times for each career level, on two threads. "11019/1911" names level and seed.
void ForEachRound(int rounds, const std::function<void(const CareerLevel&, int seed)>& play);
