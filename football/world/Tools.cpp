/*
 * Runs the tools through a step and settles what happens between them, the ball and the players.
 * `PlaceTools` fills the state from the setup; from then on a tool and its setup share one index.
 * `MoveTools` first puts the path followers in their new places, then lets the loose tools tumble,
 * and only then checks the ball's way against each tool, so the ball meets tools where they are
 * now. Touches, goals and falls go out as events through `State::Tell`. `KeepMenOffTools` pushes
 * players out of solid tools.
 */
#include "football/world/Tools.h"

#include "football/world/State.h"
#include "football/world/Tumble.h"

namespace football {
namespace {

constexpr float BallMass = 0.43f;     // kg
constexpr float Fastest = 50;         // m/s of the ball off a tool, however wildly that one swings
constexpr float StepLength = 0.05f;   // m that the ball moves from one look to the next

/// To and fro through the stops of its path.
Vec3 OnPath(const ToolSetup& setup, float seconds) {
    // Each leg is a displacement and its seconds, added to the legs before it. Legs of 2 s and 3 s
    // make a round trip of 10 s: at 7 s, `at` is folded back to 3, which is the whole first leg
    // and a third of the second.
    float whole = 0;
    for (const auto& leg : setup.movement) whole += std::max(leg[3], 0.01f);
    // No legs: `std::fmod` by 0 would give NaN.
    if (whole <= 0) return {};
    float at = std::fmod(seconds, 2 * whole);
    if (at > whole) at = 2 * whole - at;
    Vec3 place;
    for (const auto& leg : setup.movement) {
        const float time = std::max(leg[3], 0.01f);
        place += Vec3{leg[0], leg[1], leg[2]} * std::min(at / time, 1.0f);
        at -= time;
        if (at <= 0) break;
    }
    return place;
}

Quat Turning(const ToolSetup& setup, float seconds) {
    const Vec3 turn = Vec3{setup.rotationSpeed[0], setup.rotationSpeed[1], setup.rotationSpeed[2]} * seconds;
    // The swing's fourth number is its period in seconds, the others are degrees. With 20 degrees
    // and 4 s it stands at 20 after 1 s and at -20 after 3 s. A period of 0.05 s or less means no
    // swing, which also keeps the division away from 0.
    const float wave =
        setup.swing[3] > 0.05f ? std::sin(2 * Pi * std::fmod(seconds / setup.swing[3], 1.0f)) : 0;
    const Vec3 swing = Vec3{setup.swing[0], setup.swing[1], setup.swing[2]} * wave;
    const auto radians = [](float degrees) { return Radians(std::fmod(degrees, 360.0f)); };
    return Rotation({radians(turn.x), radians(turn.y), radians(turn.z)}) *
           Rotation({radians(swing.x), radians(swing.y), radians(swing.z)});
}

void FollowPath(const State& state, Tool& tool, const ToolSetup& setup) {
    // `kicked` is -1 until the first kick, so a tool that waits for it stays where it was placed.
    const int begins = setup.kind == ToolSetup::StartsAtKick ? state.tools.kicked : 0;
    if (begins < 0) return;
    const float seconds = (state.frame - begins) * FrameTime;
    const Vec3 before = tool.position;
    const Quat turned = tool.rotation;
    // Worked out from the time alone, not added up step by step, so no rounding error gathers and
    // a restored state continues exactly. Velocity and spin are then taken from the difference to
    // the last frame; `Bounce` needs them for a moving tool to knock the ball away.
    tool.position = setup.position + OnPath(setup, seconds);
    tool.velocity = (tool.position - before) / FrameTime;
    tool.rotation = Unit(AsQuat(setup.rotation) * Turning(setup, seconds));
    const Quat turn = tool.rotation * turned.Inverse();   // small
    // The vector part of a small turn is half its angle along the axis. A turn of 0.01 radians in
    // 0.01 s gives 0.005 * 200 = 1 radian per second. A negative `w` describes the same turn with
    // all signs reversed, hence the -2.
    tool.spin = Vec3{turn.x, turn.y, turn.z} * ((turn.w < 0 ? -2 : 2) / FrameTime);
}

bool HasFallen(const Tool& tool, const ToolSetup& setup) {
    // Measured against the placed rotation, so a tool that is set up lying down doesn't count as
    // fallen. 0.7071 is the cosine of 45 degrees.
    const Vec3 up = AsQuat(setup.rotation).Inverse() * Vec3{0, 0, 1};   // the side that was up
    return (tool.rotation * up).z < 0.7071f;
}

/// The ball is at a tool: both go on as their masses say.
void Bounce(State& state, const Setup& all, Tool& tool, const ToolSetup& setup, const Surface& surface) {
    Ball& ball = state.ball;
    // no further than it can have got in, also out of tools that begin round it
    ball.position += surface.normal * std::min(all.ballRules.radius - surface.distance, 2 * StepLength);
    const Vec3 offset = ball.position - surface.normal * all.ballRules.radius - tool.position;
    const Vec3 speed = ball.velocity - tool.velocity - Cross(tool.spin, offset);
    const float into = -Dot(speed, surface.normal);
    // The ball is already leaving. A second push would speed it up, so only its position is
    // corrected.
    if (into <= 0) return;
    const Weight weight = WeightOf(tool, setup);
    // The impulse that stops the approach and gives back the share `restitution`. Against a tool
    // that hardly yields, 10 m/s with restitution 0.5 makes 1.5 * 10 * 0.43 = 6.45, which changes
    // the ball by 15 m/s: it leaves at 5.
    const float push =
        (1 + setup.restitution) * into / (1 / BallMass + weight.Yields(offset, surface.normal));
    const Vec3 slide = speed + surface.normal * into;
    // Friction follows the push but takes at most 30 % of the sliding speed, so it can't turn the
    // slide round.
    const float brake = std::min(0.4f * setup.friction * push, Length(slide) * BallMass * 0.3f);
    const Vec3 impulse = surface.normal * push - Unit(slide) * brake;
    ball.velocity = Limit(ball.velocity + impulse / BallMass, Fastest);
    if (!setup.MovesFreely()) return;
    weight.Push(tool, offset, -impulse);
    // The loose tools have already moved in this step; being awake lets `TumbleTools` carry the
    // push out in the next one.
    tool.awake = true;
    tool.quiet = 0;
}

void MeetBall(State& state, const Setup& all, int number, Vec3 before) {
    Tool& tool = state.tools.all[number];
    const ToolSetup& setup = all.tools[number];
    Ball& ball = state.ball;
    const Vec3 way = ball.position - before;
    // A fast ball would jump over thin tools if only its end point were tested. A way of 0.32 m
    // gets 7 looks, and the last one is the end point itself.
    const int steps = 1 + static_cast<int>(Length(way) / StepLength);
    bool inside = false;
    for (int step = 1; step <= steps; ++step) {
        const Vec3 at = before + way * (static_cast<float>(step) / steps);
        if (!inside && SurfaceOf(setup.goals, tool, setup, at).distance < 0) inside = true;
        const Surface surface = SurfaceOf(setup.shapes, tool, setup, at);
        if (surface.distance >= all.ballRules.radius) continue;
        const float speed = Length(ball.velocity - tool.velocity);
        // `contact` is renewed at each touch, so a ball that rests on a tool is reported once; a
        // new event needs more than 5 frames without touch.
        if (state.frame > tool.contact + 5)
            state.Tell({Event::ToolTouch, -1, static_cast<int16_t>(number), speed, 0, at});
        tool.contact = state.frame;
        // Returns before the ball is changed, so it flies on as if nothing had been there.
        if (setup.kind == ToolSetup::VanishesWhenTouched) {
            tool.gone = true;
            return;
        }
        if (!setup.collides) continue;
        // The ball goes back to where it touched; the rest of its way in this step is dropped.
        ball.position = at;
        Bounce(state, all, tool, setup, surface);
        if (setup.breakable) {
            tool.gone = true;
            ball.velocity *= 0.8f;
        }
        break;
    }
    // Told only on the way in. A goal crossed within a single step counts too, because `inside` is
    // gathered over all looks up to the hit.
    if (inside && !tool.inside)
        state.Tell(
            {Event::ToolGoal, -1, static_cast<int16_t>(number), Length(ball.velocity), 0, ball.position});
    tool.inside = inside;
}

/// A free ball counts like the real one when it rolls into the goal.
void LookIntoGoal(State& state, const Setup& all, int number) {
    Tool& tool = state.tools.all[number];
    const BallRules& rules = all.ballRules;
    const bool inside = tool.position.x > rules.goalLine + 0.17f &&
                        std::fabs(tool.position.y) < rules.goalHalfWidth &&
                        tool.position.z < rules.goalHeight;
    if (inside && !tool.inside)
        state.Tell(
            {Event::ToolGoal, -1, static_cast<int16_t>(number), Length(tool.velocity), 0, tool.position});
    tool.inside = inside;
}

}   // namespace

void PlaceTools(State& state, const Setup& setup) {
    state.tools = {};
    // Tools beyond `MaxTools` are left out, and the loops here run to `count`, not to the size of
    // the setup.
    state.tools.count = std::min<int>(static_cast<int>(setup.tools.size()), MaxTools);
    for (int i = 0; i < state.tools.count; ++i) {
        Tool& tool = state.tools.all[i];
        tool.position = setup.tools[i].position;
        tool.rotation = Unit(AsQuat(setup.tools[i].rotation));
        // whatever hangs in the air and has a weight comes down
        tool.awake = setup.tools[i].MovesFreely() && setup.tools[i].kind != ToolSetup::StartsAtKick;
    }
}

void MoveTools(State& state, const Setup& setup, Vec3 before) {
    // Before the tumbling, so that loose tools are pushed by the place and speed these have now.
    for (int i = 0; i < state.tools.count; ++i)
        if (!setup.tools[i].MovesFreely()) FollowPath(state, state.tools.all[i], setup.tools[i]);
    TumbleTools(state, setup);
    for (int i = 0; i < state.tools.count; ++i) {
        Tool& tool = state.tools.all[i];
        const ToolSetup& plan = setup.tools[i];
        if (tool.gone) continue;
        if (state.inHands < 0) MeetBall(state, setup, i, before);
        if (plan.kind == ToolSetup::FreeBall) LookIntoGoal(state, setup, i);
        if (!tool.fallen && tool.awake && HasFallen(tool, plan)) {
            tool.fallen = true;
            state.Tell({Event::ToolFell, -1, static_cast<int16_t>(i), 0, 0, tool.position});
        }
    }
}

void KeepMenOffTools(State& state, const Setup& setup) {
    constexpr float ManRadius = 0.25f;
    for (int i = 0; i < state.tools.count; ++i) {
        Tool& tool = state.tools.all[i];
        const ToolSetup& plan = setup.tools[i];
        if (tool.gone || !plan.collides || plan.kind == ToolSetup::VanishesWhenTouched) continue;
        for (int man = 0; man < state.Count(); ++man) {
            Player& player = state.players[man];
            if (!player.onFeet || Distance(player.position, tool.position) > 12) continue;
            // Shin and chest height: a low cone and a raised bar are both noticed.
            for (const float height : {0.3f, 1.0f}) {
                const Surface surface =
                    SurfaceOf(plan.shapes, tool, plan, Raise(player.position.Flat(), height));
                const float overlap = ManRadius - surface.distance;
                // Leaves out tops and undersides, where there is hardly a sideways direction to
                // push in, and points more than 0.5 m deep.
                if (overlap <= 0 || surface.distance < -0.5f || std::fabs(surface.normal.z) > 0.8f) continue;
                const Vec2 out = Unit(surface.normal.Flat());
                // At most 5 cm for each height, so he is eased out rather than thrown. Below, only
                // the part of his velocity that leads into the tool is removed; he can still slide
                // along it.
                player.position += Raise(out * std::min(overlap, 0.05f), 0);
                const float into = -Dot(player.velocity.Flat(), out);
                if (into > 0) player.velocity += Raise(out * into, 0);
            }
        }
    }
}

}   // namespace football
