#pragma once

#include <vector>

#include "runtime/math/Vec.h"

namespace PZ {

/// From where a decision is seen. The ball keeps its place in the picture, whatever turns or goes nearer.
struct Framing {
    rt::Vec3 ball;
    float yaw = 0;         // along which one looks
    float distance = 10;   // from the eye to the ball, in metres along the grass
    float rise = 22;       // of the eye above the ball, as an angle
    float lens = 50;       // from top to bottom, in a sheet of 9:16
    float aside = 0;       // of the ball from the picture's middle, in halves of a sheet's width
    float low = 0.2f;      // of the ball above the lower edge, as a share of a sheet of 9:16
};

/// Along which one looks while play runs: to the goal, but beside it still ahead, and from a corner at those
/// before it.
float YawOfPlay(rt::Vec3 ball);

/// What the picture of a decision is about. A worth of 1 is little; the posts before a shot have 12 to 24.
struct Motif {
    struct Place {
        rt::Vec3 at;
        float worth = 0;
        float size = 0;   // how much it counts that a man there is large enough
        float room = 0;   // m to its sides that are seen, too
    };
    rt::Vec3 ball;
    float yaw = 0;          // along which one looks, if nothing else counts
    float mostTurn = 180;   // from play's own yaw; what lies farther round is seen between eye and ball
    float goal = 0;         // the worth of both posts
    float shot = 0;         // how likely one is: then the goal is large, and rather in the middle
    std::vector<Place> places;
    rt::Vec3 kicker;
    std::vector<rt::Vec3> men;         // all others, who may hide the ball or fill a corner
    std::vector<rt::Vec3> opponents;   // those of them who may seem to hold it
    std::vector<rt::Vec3> prizes;      // what the ball can take on its way, as stars: he does not hide it
};

/// The eye of a framing, level to the sides.
struct Eye {
    rt::Vec3 at;
    float tilt = 0;    // degrees downwards
    float lens = 50;   // from top to bottom of the picture
};
/// `shape`: width of the picture through its height. A narrower one than 9:16 keeps that width and shows more
/// sky and grass.
Eye EyeOf(const Framing& framing, float shape);
float LensIn(float lens, float shape);

/// A swipe from the ball may end there: it is well seen, and clear of what lies over the picture.
bool LetsAimAt(rt::Vec3 place, const Framing& framing, float shape);

/// A mate who stands there, with the ring round his feet.
bool ShowsWhole(rt::Vec3 mate, const Framing& framing, float shape);

/// Both posts, far enough apart to choose a corner.
bool ShowsGoal(const Framing& framing, float shape);

/// As only a wide picture from behind the boards does.
bool ShowsStandFromItsEnd(const Framing& framing, float shape);

/// The view that is worth most.
Framing FramingOf(const Motif& motif, float shape);

}   // namespace PZ
