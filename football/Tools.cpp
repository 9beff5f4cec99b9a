/*
 * Moves the things on the pitch, bounces the ball off them and keeps players out of them.
 * PlaceTools must fill state.tools first; entry i there belongs to entry i of setup.tools.
 * MoveTools then moves each tool, tumbling if it is free and by its path if not, and tries the
 * ball's way against the new pose. Contact goes through SurfaceOf, which gives a signed distance
 * and a normal. Meshes answer from the planes that FindHull stored, and without them are never
 * hit.
 */
#include "football/Tools.h"

#include "football/Setup.h"
#include "football/State.h"

namespace football {
namespace {

constexpr float BallMass = 0.43f;     // kg
constexpr float StepLength = 0.05f;   // m that the ball moves from one look to the next
constexpr std::size_t MostVertices = 40;

Quat AsQuat(const std::array<float, 4>& q) {
    return {q[0], q[1], q[2], q[3]};
}
Vec3 Scaled(Vec3 v, Vec3 by) {
    return {v.x * by.x, v.y * by.y, v.z * by.z};
}

struct Surface {
    float distance = 1e9f;   // negative inside
    Vec3 normal{0, 0, 1};
};

float Number(const ToolShape& shape, std::size_t i) {
    return i < shape.numbers.size() ? shape.numbers[i] : 0;
}

// Inside, no part of over is positive and the greatest marks the nearest side. Outside, only the
// positive parts count, which covers edges and corners too: with half sizes of 1, (4, 5, 0) is
// over by 3 and 4, so 5 away with normal (0.6, 0.8, 0).
Surface BoxSurface(const ToolShape& shape, Vec3 p, Vec3 scale) {
    const Vec3 half = Scaled({Number(shape, 0), Number(shape, 1), Number(shape, 2)}, scale) * 0.5f;
    const Vec3 over{std::fabs(p.x) - half.x, std::fabs(p.y) - half.y, std::fabs(p.z) - half.z};
    const Vec3 sign{p.x < 0 ? -1.f : 1.f, p.y < 0 ? -1.f : 1.f, p.z < 0 ? -1.f : 1.f};
    const Vec3 outside{std::max(over.x, 0.f), std::max(over.y, 0.f), std::max(over.z, 0.f)};
    const float distance = Length(outside);
    if (distance > 0) return {distance, Scaled(outside / distance, sign)};
    if (over.x >= over.y && over.x >= over.z) return {over.x, {sign.x, 0, 0}};
    if (over.y >= over.z) return {over.y, {0, sign.y, 0}};
    return {over.z, {0, 0, sign.z}};
}

// Measures from the centre of a sphere, or from the nearest point of a capsule's core line. The
// length includes both round ends: radius 0.5 and length 3 leave a core from -1 to 1, so a point
// 1.7 along the axis is 0.2 outside.
Surface RoundSurface(const ToolShape& shape, Vec3 p, Vec3 scale) {
    const float widest = std::max({scale.x, scale.y, scale.z});
    const float radius = Number(shape, 0) * widest;
    Vec3 middle;
    if (shape.kind == ToolShape::Capsule) {
        const int axis = static_cast<int>(Number(shape, 2));
        const float half = std::max(Number(shape, 1) * widest / 2 - radius, 0.0f);
        (axis == 0   ? middle.x
         : axis == 1 ? middle.y
                     : middle.z) = std::clamp(axis == 0   ? p.x
                                              : axis == 1 ? p.y
                                                          : p.z,
                                              -half, half);
    }
    const Vec3 out = p - middle;
    return {Length(out) - radius, Unit(out, {0, 0, 1})};
}

// A point is inside when it is behind all planes, so the greatest signed distance decides. Beside
// an edge that is less than the true distance: (4, 5, 0) is 4 from a cube of half size 1 here, but
// 5 in BoxSurface.
Surface HullSurface(const ToolShape& shape, Vec3 p, Vec3 scale) {
    Surface surface{-1e9f, {0, 0, 1}};
    for (const Plane& plane : shape.hull) {   // as if the scale were even, which it nearly always is
        const float distance =
            (Dot(plane.normal, {p.x / scale.x, p.y / scale.y, p.z / scale.z}) - plane.distance) * scale.x;
        if (distance > surface.distance) surface = {distance, plane.normal};
    }
    return shape.hull.empty() ? Surface{} : surface;
}

/// Nearest surface of a shape to a point, both in the tool's axes.
Surface SurfaceOf(const ToolShape& shape, Vec3 point, Vec3 scale) {
    const Quat turned = AsQuat(shape.rotation);
    const Vec3 local = turned.Inverse() * (point - Scaled(shape.position, scale));
    Surface surface = shape.kind == ToolShape::Box    ? BoxSurface(shape, local, scale)
                      : shape.kind == ToolShape::Mesh ? HullSurface(shape, local, scale)
                                                      : RoundSurface(shape, local, scale);
    surface.normal = turned * surface.normal;
    return surface;
}

Surface SurfaceOf(const std::vector<ToolShape>& shapes, const Tool& tool, const ToolSetup& setup,
                  Vec3 point) {
    const Vec3 local = tool.rotation.Inverse() * (point - tool.position);
    // Starts at 1e9, so a tool with no shapes, or no goals, is never near anything.
    Surface nearest;
    for (const ToolShape& shape : shapes) {
        const Surface surface = SurfaceOf(shape, local, setup.scale);
        if (surface.distance < nearest.distance) nearest = surface;
    }
    nearest.normal = tool.rotation * nearest.normal;
    return nearest;
}

bool MovesFreely(const ToolSetup& setup) {
    return setup.mass > 0 && setup.movement.empty();
}

/// To and fro through the stops of its path.
Vec3 OnPath(const ToolSetup& setup, float seconds) {
    // Each leg holds a step from the stop before and its seconds. Legs of 2 s and 3 s make 5 one
    // way and 10 to and fro: at 7 s, at becomes 3, which is all of the first leg and a third of
    // the second. The least time of 0.01 keeps at / time finite.
    float whole = 0;
    for (const auto& leg : setup.movement) whole += std::max(leg[3], 0.01f);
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
    const float wave =
        setup.swing[3] > 0.05f ? std::sin(2 * Pi * std::fmod(seconds / setup.swing[3], 1.0f)) : 0;
    const Vec3 swing = Vec3{setup.swing[0], setup.swing[1], setup.swing[2]} * wave;
    const auto radians = [](float degrees) { return Radians(std::fmod(degrees, 360.0f)); };
    return Rotation({radians(turn.x), radians(turn.y), radians(turn.z)}) *
           Rotation({radians(swing.x), radians(swing.y), radians(swing.z)});
}

// Place and rotation come from the time alone, so no error adds up over the frames. The velocity
// is the step just taken, which Bounce needs for a moving tool to hit the ball. A tool that starts
// at the kick stays put while kicked is negative.
void FollowPath(const State& state, Tool& tool, const ToolSetup& setup) {
    const int begins = setup.kind == ToolSetup::StartsAtKick ? state.tools.kicked : 0;
    if (begins < 0) return;
    const float seconds = (state.frame - begins) * FrameTime;
    const Vec3 before = tool.position;
    tool.position = setup.position + OnPath(setup, seconds);
    tool.velocity = (tool.position - before) / FrameTime;
    tool.rotation = Unit(AsQuat(setup.rotation) * Turning(setup, seconds));
}

/// A point of a knocked tool that can stand on the grass, and how big the tool is.
struct Foot {
    Vec3 offset;   // from the middle, world axes
    float radius;
};

// Offsets count from tool.position. Corners have radius 0; spheres and capsule ends give their
// centre and radius. The bits of corner choose the signs, so 5 is +x, -y, +z.
template <typename Each>
void ForEachFoot(const Tool& tool, const ToolSetup& setup, Each each) {
    for (const ToolShape& shape : setup.shapes) {
        const Quat turned = tool.rotation * AsQuat(shape.rotation);
        const Vec3 middle = tool.rotation * Scaled(shape.position, setup.scale);
        const auto at = [&](Vec3 local) { return middle + turned * Scaled(local, setup.scale); };
        const Vec3 size{Number(shape, 0), Number(shape, 1), Number(shape, 2)};
        switch (shape.kind) {
            case ToolShape::Box:
                for (int corner = 0; corner < 8; ++corner)
                    each(
                        Foot{at({corner & 1 ? size.x / 2 : -size.x / 2, corner & 2 ? size.y / 2 : -size.y / 2,
                                 corner & 4 ? size.z / 2 : -size.z / 2}),
                             0});
                break;
            case ToolShape::Sphere:
                each(Foot{middle, size.x * setup.scale.x});
                break;
            case ToolShape::Capsule:
                for (const float end : {-1.f, 1.f}) {
                    const float along = end * std::max(size.y / 2 - size.x, 0.0f);
                    each(Foot{at({size.z == 0 ? along : 0, size.z == 1 ? along : 0, size.z == 2 ? along : 0}),
                              size.x * setup.scale.x});
                }
                break;
            case ToolShape::Mesh:
                for (std::size_t i = 0; i + 2 < shape.numbers.size(); i += 3)
                    each(Foot{at({shape.numbers[i], shape.numbers[i + 1], shape.numbers[i + 2]}), 0});
                break;
        }
    }
}

/// How hard a push at `offset` along `normal` turns and moves a body. Its mass is spread evenly in a ball.
struct Body {
    float mass, inertia;
    // The speed gained at that point along the normal for a push of 1; a wanted change of speed
    // divided by it gives the push. With mass 2 and inertia 0.5, a push through the middle yields
    // 0.5, one 1 m to the side 2.5.
    float Yields(Vec3 offset, Vec3 normal) const {
        const Vec3 turn = Cross(offset, normal);
        return 1 / mass + Dot(turn, turn) / inertia;
    }
    void Push(Tool& tool, Vec3 offset, Vec3 impulse) const {
        tool.velocity += impulse / mass;
        tool.spin += Cross(offset, impulse) / inertia;
    }
};

// The farthest foot gives the size. The least reach of 0.05 keeps the inertia above zero; the mass
// must be above zero too, so this is for tools that MovesFreely accepts.
Body BodyOf(const Tool& tool, const ToolSetup& setup) {
    float reach = 0.05f;
    ForEachFoot(tool, setup,
                [&](const Foot& foot) { reach = std::max(reach, Length(foot.offset) + foot.radius); });
    return {setup.mass, 0.35f * setup.mass * reach * reach};
}

/// Returns whether it touches the grass.
bool StandOnGrass(Tool& tool, const ToolSetup& setup, const Body& body) {
    float deepest = 0;
    // Each foot is pushed at once, so the next one already sees the changed velocity and spin. The
    // repeated rounds in Tumble even out what is left.
    ForEachFoot(tool, setup, [&](const Foot& foot) {
        const float depth = foot.radius - (tool.position.z + foot.offset.z);
        if (depth <= 0) return;
        deepest = std::max(deepest, depth);
        const Vec3 offset = foot.offset - Vec3{0, 0, foot.radius};
        const Vec3 speed = tool.velocity + Cross(tool.spin, offset);
        if (speed.z >= 0) return;
        // Slow contact does not bounce, or a lying tool would keep hopping. At 2 m/s down, with
        // restitution 0.5 and a yield of 2.5, the push is 1.5 * 2 / 2.5 = 1.2.
        const float bounce = speed.z < -0.6f ? setup.restitution : 0;
        const float push = -(1 + bounce) * speed.z / body.Yields(offset, {0, 0, 1});
        const Vec2 slide = speed.Flat();
        // The second part would just stop the slide, so friction never drives the foot backwards.
        const float brake =
            std::min(setup.friction * push, Length(slide) / body.Yields(offset, Raise(Unit(slide), 0)));
        body.Push(tool, offset, Raise(Unit(slide) * -brake, push));
    });
    // Lifting only part of the way avoids a jerk: the three rounds in Tumble leave 0.6 * 0.6 *
    // 0.6, about a fifth, of the depth.
    tool.position.z += deepest * 0.4f;
    return deepest > 0;
}

// Gravity comes before the grass and the move after it, so the speed that gravity adds is taken
// away before it can sink a lying tool.
void Tumble(Tool& tool, const ToolSetup& setup) {
    tool.velocity.z -= 9.81f * FrameTime;
    const Body body = BodyOf(tool, setup);
    bool lies = false;
    for (int round = 0; round < 3; ++round) lies |= StandOnGrass(tool, setup, body);
    tool.velocity *= lies ? 0.985f : 0.998f;
    tool.spin *= lies ? 0.95f : 0.995f;   // grass swallows rocking
    if (Length(tool.spin) > 40) tool.spin = Unit(tool.spin) * 40;
    tool.position += tool.velocity * FrameTime;
    tool.rotation = Unit(Rotation(tool.spin * FrameTime) * tool.rotation);
    const bool still = Length(tool.velocity) < 0.15f && Length(tool.spin) < 0.4f;
    // Thirty slow frames in a row are needed, so a tool at the top of a hop does not freeze there.
    // Once asleep it is not tumbled until Bounce wakes it.
    tool.quiet = still ? tool.quiet + 1 : 0;
    if (tool.quiet < 30) return;
    tool.awake = false;
    tool.velocity = tool.spin = {};
}

bool HasFallen(const Tool& tool, const ToolSetup& setup) {
    const Vec3 up = AsQuat(setup.rotation).Inverse() * Vec3{0, 0, 1};   // the side that was up
    // 0.7071 is the cosine of 45 degrees. The tilt counts from the pose it was placed in, so a
    // tool set up on its side has not fallen.
    return (tool.rotation * up).z < 0.7071f;
}

/// The ball is at a tool: both go on as their masses say.
void Bounce(State& state, const Setup& all, Tool& tool, const ToolSetup& setup, const Surface& surface) {
    Ball& ball = state.ball;
    ball.position += surface.normal * (all.ballRules.radius - surface.distance);
    const bool free = MovesFreely(setup);
    const Vec3 offset = ball.position - surface.normal * all.ballRules.radius - tool.position;
    const Vec3 speed = ball.velocity - tool.velocity - Cross(tool.spin, offset);
    const float into = -Dot(speed, surface.normal);
    if (into <= 0) return;
    // A tool that is not free counts as so heavy that it hardly yields. At 10 m/s straight in and
    // restitution 0.5, the push is then 1.5 * 10 * 0.43 = 6.45, which changes the ball's speed by
    // 15: from 10 in to 5 out.
    const Body body = free ? BodyOf(tool, setup) : Body{1e9f, 1e9f};
    const float push = (1 + setup.restitution) * into / (1 / BallMass + body.Yields(offset, surface.normal));
    const Vec3 slide = speed + surface.normal * into;
    // The second part lets one bounce take at most 30 percent of the ball's speed along the
    // surface.
    const float brake = std::min(0.4f * setup.friction * push, Length(slide) * BallMass * 0.3f);
    const Vec3 impulse = surface.normal * push - Unit(slide) * brake;
    ball.velocity += impulse / BallMass;
    if (!free) return;
    body.Push(tool, offset, -impulse);
    tool.awake = true;
    tool.quiet = 0;
}

// Walks the ball's way in looks at most StepLength apart, so that a fast ball does not jump over a
// thin post: 0.12 m makes 3 looks of 0.04. A ball at rest still gets one look. The tool must
// already have moved for this frame.
void MeetBall(State& state, const Setup& all, int number, Vec3 before) {
    Tool& tool = state.tools.all[number];
    const ToolSetup& setup = all.tools[number];
    Ball& ball = state.ball;
    const Vec3 way = ball.position - before;
    const int steps = 1 + static_cast<int>(Length(way) / StepLength);
    bool inside = false;
    for (int step = 1; step <= steps; ++step) {
        const Vec3 at = before + way * (static_cast<float>(step) / steps);
        if (!inside && SurfaceOf(setup.goals, tool, setup, at).distance < 0) inside = true;
        const Surface surface = SurfaceOf(setup.shapes, tool, setup, at);
        if (surface.distance >= all.ballRules.radius) continue;
        const float speed = Length(ball.velocity - tool.velocity);
        // contact is renewed in each frame of touch, so a ball rolling along a tool is told once.
        // Only a gap of more than 5 frames makes a new touch.
        if (state.frame > tool.contact + 5)
            state.Tell({Event::ToolTouch, -1, static_cast<int16_t>(number), speed, 0, at});
        tool.contact = state.frame;
        if (setup.kind == ToolSetup::VanishesWhenTouched) {
            tool.gone = true;
            return;
        }
        if (!setup.collides) continue;
        // Back to where it hit, dropping the rest of this frame's way: Bounce has to start from
        // the side the ball came from.
        ball.position = at;
        Bounce(state, all, tool, setup, surface);
        if (setup.breakable) {
            tool.gone = true;
            ball.velocity *= 0.8f;
        }
        break;
    }
    // Told only on the change from outside to inside; the flag carries the answer to the next
    // frame.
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

std::vector<Vec3> Corners(const ToolShape& shape) {
    std::vector<Vec3> corners;
    for (std::size_t i = 0; i + 2 < shape.numbers.size(); i += 3) {
        const Vec3 corner{shape.numbers[i], shape.numbers[i + 1], shape.numbers[i + 2]};
        const auto known = [&](const Vec3& other) { return Distance(other, corner) < 1e-3f; };
        if (std::none_of(corners.begin(), corners.end(), known)) corners.push_back(corner);
    }
    // Of a fine mesh the outermost points in all directions are enough.
    if (corners.size() <= MostVertices) return corners;
    std::vector<Vec3> outer;
    for (std::size_t i = 0; i < MostVertices; ++i) {
        // Spreads the directions evenly over a sphere: z falls in equal steps from 0.975 to -0.975
        // while around goes on by the golden angle. Several may find the same corner, so fewer
        // than MostVertices can remain.
        const float z = 1 - 2 * (static_cast<float>(i) + 0.5f) / MostVertices,
                    around = 2.39996f * static_cast<float>(i);
        const Vec3 direction = Raise(Vec2{std::cos(around), std::sin(around)} * std::sqrt(1 - z * z), z);
        const auto further = [&](const Vec3& a, const Vec3& b) {
            return Dot(a, direction) < Dot(b, direction);
        };
        const Vec3 corner = *std::max_element(corners.begin(), corners.end(), further);
        if (std::find(outer.begin(), outer.end(), corner) == outer.end()) outer.push_back(corner);
    }
    return outer;
}

}   // namespace

// A plane through three corners is a side of the hull if no corner lies in front of it. Its facing
// is not known, so both are tried, and a flat mesh keeps both. A cube's 56 triples end as 6
// planes, as keep drops a normal it already has. Run it again when shape.numbers changes.
void FindHull(ToolShape& shape) {
    shape.hull.clear();
    const std::vector<Vec3> corners = Corners(shape);
    const auto keep = [&](const Plane& side) {
        for (const Vec3& corner : corners)
            if (Dot(side.normal, corner) > side.distance + 1e-4f) return;
        for (const Plane& known : shape.hull)
            if (Dot(known.normal, side.normal) > 0.9999f) return;
        shape.hull.push_back(side);
    };
    for (std::size_t a = 0; a < corners.size(); ++a)
        for (std::size_t b = a + 1; b < corners.size(); ++b)
            for (std::size_t c = b + 1; c < corners.size(); ++c) {
                const Vec3 across = Cross(corners[b] - corners[a], corners[c] - corners[a]);
                if (Length(across) < 1e-6f) continue;
                const Vec3 normal = Unit(across);
                const float distance = Dot(normal, corners[a]);
                keep({normal, distance});
                keep({-normal, -distance});
            }
}

void PlaceTools(State& state, const Setup& setup) {
    state.tools = {};
    state.tools.count = std::min<int>(static_cast<int>(setup.tools.size()), MaxTools);
    for (int i = 0; i < state.tools.count; ++i) {
        Tool& tool = state.tools.all[i];
        tool.position = setup.tools[i].position;
        tool.rotation = Unit(AsQuat(setup.tools[i].rotation));
        // whatever hangs in the air and has a weight comes down
        tool.awake = MovesFreely(setup.tools[i]) && setup.tools[i].kind != ToolSetup::StartsAtKick;
    }
}

// Call it after the ball has moved. A ball in someone's hands touches no tool. Only awake tools
// can fall, so one that turns over on its path is never told as fallen.
void MoveTools(State& state, const Setup& setup, Vec3 before) {
    for (int i = 0; i < state.tools.count; ++i) {
        Tool& tool = state.tools.all[i];
        const ToolSetup& plan = setup.tools[i];
        if (tool.gone) continue;
        if (MovesFreely(plan)) {
            if (tool.awake) Tumble(tool, plan);
        } else {
            FollowPath(state, tool, plan);
        }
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
            for (const float height : {0.3f, 1.0f}) {
                const Surface surface =
                    SurfaceOf(plan.shapes, tool, plan, Raise(player.position.Flat(), height));
                const float overlap = ManRadius - surface.distance;
                // A man deep inside is left alone. Steep normals belong to tops and undersides;
                // without them at least 0.6 of the normal lies flat, enough to give a direction
                // out.
                if (overlap <= 0 || surface.distance < -0.5f || std::fabs(surface.normal.z) > 0.8f) continue;
                const Vec2 out = Unit(surface.normal.Flat());
                // At most 5 cm for each height in a frame, so that he slides out instead of
                // jumping.
                player.position += Raise(out * std::min(overlap, 0.05f), 0);
                const float into = -Dot(player.velocity.Flat(), out);
                if (into > 0) player.velocity += Raise(out * into, 0);
            }
        }
    }
}

}   // namespace football
