#pragma once

#include <functional>

#include "tools/common/bots/Bots.h"
#include "tools/robot/Hand.h"

namespace robot {

/// Answers the decisions of a match with swipes: a bot chooses the kick, the hand turns the camera until its
/// aim is in the picture and draws it.
class Footballer {
public:
    Footballer(Hand& hand, bots::Habit habit, unsigned seed) : habit(habit), hand(hand), dice(seed) {}

    /// The match waits for a kick or a dive.
    static bool IsAsked();
    /// What a bot needs to know of the open decision.
    static bots::Sight SightOfMatch();
    /// Waits for the camera, then answers once. The game may refuse the swipe; then it is still asked.
    void Answer();
    /// Swipes at that place of the world. False when it cannot be brought into the picture.
    bool Kick(rt::Vec3 aim, float curve = 0);
    void WaitForCamera();

    /// After a miss he tries something else.
    int misses = 0;
    bots::Habit habit;
    /// Told when the camera stands and before anything is touched.
    std::function<void()> onAiming;

    int kicks = 0, dives = 0;
    int refused = 0;   // swipes
    int turns = 0;     // kicks for which the camera had to be moved

private:
    football::Reply Choose();
    bool BringIntoPicture(rt::Vec3 aim);
    void Dive();

    Hand& hand;
    bots::Dice dice;
    bool wasRefused = false;
};

}   // namespace robot
