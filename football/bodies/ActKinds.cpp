/*
 * Tells how each action is done, which clip shows it, what part of the body meets the ball and how
 * he is led there, and finds the clip of an act under way. Plans, postures and movement ask KindOf
 * again wherever they depend on the action, so a changed row is felt in all of them at once.
 */
#include "football/bodies/ActKinds.h"

namespace football {

// Replaces the 0.35 m that Kind gives as room. Rows that use it name their fields, so that those
// in between keep their defaults.
constexpr float ArmsOut = 0.5f;   // m

// Unnamed values follow the order of Kind's fields: a long pass spells out `false` for falls to
// get to its room of 0.45. Steers of 40 let RunUp lead him from 39 frames before the contact up to
// the contact; 0, as for a throw-in, leaves him unled. Leap borrows the header's clip but has
// Part::None, so nothing is planned or measured against a ball.
Kind KindOf(Action action) {
    switch (action) {
        case Action::None:
            return {};
        case Action::ShortPass:
            return {"short_pass", nullptr, Part::Foot, 40, 0.24f, 0.13f};
        case Action::LongPass:
            return {"long_pass", nullptr, Part::Foot, 40, 0.24f, 0.17f, false, 0.45f};
        case Action::Shot:
            return {"shot", nullptr, Part::Foot, 40, 0.24f, 0.17f, false, 0.45f};
        case Action::Chip:
            return {"chip", nullptr, Part::Foot, 40, 0.28f, 0.13f};
        case Action::Volley:
            return {"volley", nullptr, Part::Foot, 40, 0.40f, 0.22f, false, 0.45f};
        case Action::Control:
            return {"control", nullptr, Part::Foot, 40, 0.30f, 0.12f};
        case Action::Dribble:
            return {"dribble", nullptr, Part::Foot, 40, 0.32f, 0.10f};
        case Action::StandingTackle:
            return {"standing_tackle", nullptr, Part::Foot, 30, 0.55f, 0.10f};
        case Action::KeeperKick:
            return {"keeper_kick", nullptr, Part::Foot, 40, 0.45f, 0.12f};
        case Action::SlidingTackle:
            return {"sliding_tackle", "rise_seat", Part::Foot, 45, 1.0f, 0.1f, true};
        case Action::BicycleKick:
            return {"180_bicycle", "rise_back", Part::Foot, 45, 0.1f, 0.1f, true};
        case Action::Header:
            return {"header", nullptr, Part::Head, 40};
        case Action::DivingHeader:
            return {"000_headerdive", "rise_front", Part::Head, 45, 0, 0, true};
        case Action::ThrowIn:
            return {"throw_in", nullptr, Part::Hands, 0};
        case Action::Catch:
            return {"keeper_catch", nullptr, Part::Hands, 40, 0.38f};
        case Action::Parry:
            return {"keeper_parry", nullptr, Part::Hands, 40, 0.42f};
        case Action::KeeperThrow:
            return {"keeper_throw", nullptr, Part::Hands, 0};
        case Action::Dive:
            return {"keeper_dive", "keeper_rise", Part::Hands, 0, 0, 0, true};
        case Action::Stumble:
            return {"stumble"};
        case Action::Fall:
            return {"fall", "rise_front", Part::None, 0, 0, 0, true};
        case Action::WallJump:
            return {"wall_jump"};
        case Action::CheerRun:
            return {.clip = "cheer_run", .room = ArmsOut};
        case Action::CheerStand:
            return {.clip = "cheer_stand", .room = ArmsOut};
        case Action::CheerKnees:
            return {"cheer_knees", "rise_knees", Part::None, 0, 0, 0, true};
        case Action::Dejected:
            return {.clip = "dejected", .room = ArmsOut};
        case Action::CheerWave:
            return {.clip = "cheer_wave", .room = ArmsOut};
        case Action::KeeperSets:
            return {"keeper_sets"};
        case Action::Leap:
            return {"header"};
    }
    return {};
}

// Stays with the clip of the action even while he gets up; ActPosture fetches the clip of rising
// itself. Callers test the result for null.
const Clip* ClipOf(const ActionProgress& act) {
    return CurrentMotions().Get(act.clip);
}

}   // namespace football
