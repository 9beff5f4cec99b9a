#pragma once

#include <optional>

#include "game/match/input/Framing.h"

namespace PZ {

/// Running play, as far as it decides what one sees of it.
struct Play {
    /// What level, player and window ask for.
    struct Usual {
        float distance = 26, rise = 22, lens = 40;   // as in a `Framing`
        float height = 3;                            // m of the point looked at, above the ball
        std::optional<float> yaw;                    // none: towards the goal
        float shape = 1;                             // of the picture: its width through its height
    };
    struct Kick {
        Framing seen;
        rt::Vec3 from;
        float metres = 0, soon = 0;   // that the ball has gone away, at the most
    };

    Usual usual;
    rt::Vec3 ball, soon;             // at the moment that is shown, and as late as is known
    bool passesMen = false;          // after a shot that nobody has stopped, or a lost ball
    std::optional<float> shot;       // the yaw of its side, until the next kick
    std::optional<float> lost;       // the ball is out, and nothing follows: the yaw until then
    std::optional<Kick> kick;        // the last of the level
    std::optional<Framing> coming;   // the next decision
    float left = 0;                  // s until it comes
};

/// From behind the ball, towards the goal.
Framing BehindBall(rt::Vec3 ball, rt::Vec3 soon, const Play::Usual& usual);

/// What running play shows. The later a step, the more it counts, for it may undo those before it:
///
/// 1. the ball and what lies ahead of it, from nearer where the camera passes men;
/// 2. after a shot the goal, too; a lost ball from farther back, without a turn;
/// 3. no stand from within, and none from its end;
/// 4. right after a kick what the player saw when he kicked;
/// 5. no post before the eye;
/// 6. right before a decision about what he will see then.
Framing FramingOf(const Play& play);

/// From one yaw to another by way of the goal, and not round behind it, unless both look back.
float TurnOf(float from, float to);

}   // namespace PZ
