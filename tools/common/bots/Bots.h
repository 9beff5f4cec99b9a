#pragma once

#include <optional>
#include <random>
#include <string_view>
#include <vector>

#include "football/link/Messages.h"

namespace football {
class Match;
}

/// Ten players with habits of their own, to judge the football by and to play the game with. All keep to
/// the aim sector and name no receiver, as a swipe must. Engine axes throughout.
namespace bots {

enum class Habit {
    Skilful,    // tries passes, through balls and bent shots in his head, with other luck
    Plain,      // follows the hint
    Sloppy,     // plain with a shaky thumb; one pass in five goes to any mate
    Cheap,      // shoots whenever the goal is before him, always with the same bend
    Blind,      // every pass 14 m down the middle of the sector
    Honest,     // sees only what is on the screen: swipes onto the man of the hint, and shoots into a corner
    Careless,   // honest, but passes to any mate in the sector
    Rash,   // shoots wildly from anywhere, and plays to mates who stand offside: loses the ball in every way
    Novice,    // plain, but of three shots one goes at the keeper and one a little beside him
    Lobbing,   // plain, but lifts every pass over whoever may stand in its way
    Greedy,   // passes just as far as the nearest star, and shoots as soon as the goal is near enough to hope
};
constexpr Habit Habits[] = {Habit::Skilful, Habit::Plain,   Habit::Sloppy,   Habit::Cheap,
                            Habit::Blind,   Habit::Honest,  Habit::Careless, Habit::Rash,
                            Habit::Novice,  Habit::Lobbing, Habit::Greedy};

std::string_view NameOf(Habit habit);
std::optional<Habit> HabitNamed(std::string_view name);

/// What a player sees when he is asked.
struct Sight {
    football::Question question;         // of it `ball`, `suggestion`, `angle`, `shoot` and `player` count
    std::vector<football::Vec2> mates;   // the own team by index, the keeper first
    std::vector<football::Vec2> gates;   // where the ball must go before the goal opens
    std::vector<football::Vec2> stars;   // that wait on the pitch; only the game has them
    bool throwsIn = false;
    /// The skilful player tries his ideas in copies of it. Without one he follows the hint and picks his
    /// corner with care.
    const football::Match* match = nullptr;

    bool InSector(football::Vec2 aim) const;
};

/// Of a match that is halted at a question.
Sight SightOf(const football::Match& match);

/// The plain habit needs no dice.
football::Reply Plain(const Sight& sight);

using Dice = std::mt19937;

/// `kind` (Shot or Pass), `aim` and `curve` of his kick. Not for the dive at a penalty.
football::Reply Answer(Habit habit, const Sight& sight, Dice& dice);

}   // namespace bots
