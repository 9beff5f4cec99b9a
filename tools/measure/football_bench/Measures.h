#pragma once

#include <span>
#include <string>

#include "football/link/Setup.h"
#include "tools/common/bots/Bots.h"

/// Each prints a table of what good football is, against its targets. `number`: repetitions for each value.
void PrintKeepers(int number);
void PrintKicks(int number);
void PrintPasses(int number);
void PrintDuels(int number);
void PrintPenalties(int number);
void PrintBalance(int number);
void PrintSpeed(int number);

// What these tables hold, in percent: a test watches the figures that a single constant turns.

/// Goals of shots from 20 m at that spot of the goal (across, up), without an error.
int GoalsAgainst(float keeper, football::Vec2 spot, int shots);
int PenaltiesSaved(float offDegrees, int number);
int TacklesWon(float tackler, float owner, int number);
/// Along the ground over 20 m, with an opponent so far beside the middle of the way.
int PassesThatArrive(float opponentAside, int number);

/// The same for the levels of the career, each played `rounds` times.
void PrintPlayers(int rounds);
void PrintSkilful(int rounds);
void PrintShots(int rounds);
void PrintBuffs(int rounds);
void PrintPicks(int rounds);
void PrintBoosts(int rounds);
void PrintFairness(int rounds);
/// How many goals the hero has in each season, by which the golden boot's targets are set.
void PrintAwards(int careers);
void PrintCritique(int rounds, bots::Habit habit);

/// How the career gets harder, season by season, and every level that breaks a promise. False if one does.
bool PrintLadder(int rounds, int firstSeason, int lastSeason);
/// Whether each star of the career can be taken in a level that is won. False if one can't.
bool PrintStars(int draws);
/// Writes for each level of a match how good its opponents must be for that. False if no opponents will do.
bool TuneLevels(int firstSeason, int lastSeason);
/// How each of these levels plays: for whoever writes a situation.
void PrintOdds(int rounds, bots::Habit habit, int firstId, int lastId);
/// Where the game differs from that: `tries` is the file that `robot matches N --tries` has filled.
void PrintGame(const std::string& tries, int rounds);

/// Percent of the career's levels that are won, each after `change`.
double CareerWins(bots::Habit habit, int rounds, void (*change)(football::Setup&) = nullptr);

/// What the player earns, as the engine sees it.
struct Buff {
    const char* name;
    void (*give)(football::Setup&);
};
std::span<const Buff> Buffs();
