/*
 * Lets loose tools fall, bounce, slide, stack and come to rest. `TumbleTools` builds a `Heavies`
 * for the frame, which holds pointers into the state and lists the pairs close enough to meet. It
 * adds gravity, then goes several times over all contacts with the grass and between tools,
 * correcting speeds by impulses, and finally `GoOn` moves each free tool. Tools at rest fall
 * asleep and act as immovable until the ball or a moving neighbour wakes them.
 */
#include "football/world/Tumble.h"

#include "football/world/State.h"

namespace football {
namespace {

constexpr int Rounds = 8;   // of pushing in a frame: towers stand
// Corners reach others from within their sides: crates of one size stand on each other.
constexpr float Rounding = 0.04f;
// Further pairs are not added to the list; 64 tools could make 2016.
constexpr int MostPairs = 256;

// One tool during one frame. It is built anew each time, so `lies` starts false, while pushes go
// straight into the state through `tool`.
struct Heavy {
    Tool* tool = nullptr;
    const ToolSetup* setup = nullptr;
    Weight weight{};
    bool isFree = false;   // to be pushed
    bool lies = false;     // on the grass or on others

    // Has to run again whenever `awake` changes, as in `WakeBy`, because `isFree` and the mass
    // depend on it. A sleeping or fixed tool gets a mass so large that it hardly yields, and
    // others can stand on it.
    void Find() {
        weight = WeightOf(*tool, *setup);
        isFree = setup->MovesFreely() && tool->awake;
        if (!isFree) weight.mass = weight.inertia = 1e9f;
    }
    Vec3 SpeedAt(Vec3 offset) const { return tool->velocity + Cross(tool->spin, offset); }
    void Push(Vec3 offset, Vec3 impulse) {
        if (isFree) weight.Push(*tool, offset, impulse);
    }
};

void StandOnGrass(Heavy& heavy) {
    Tool& tool = *heavy.tool;
    float deepest = 0;
    ForEachFoot(tool, *heavy.setup, 0, [&](const ToolFoot& foot) {
        // The grass is at z = 0: a round end of radius 0.1 with its middle at 0.07 is 0.03 deep.
        const float depth = foot.radius - (tool.position.z + foot.offset.z);
        if (depth <= 0) return;
        deepest = std::max(deepest, depth);
        const Vec3 offset = foot.offset - Vec3{0, 0, foot.radius};
        // Read afresh for each foot, since the push on the foot before has already changed
        // velocity and spin.
        const Vec3 speed = heavy.SpeedAt(offset);
        if (speed.z >= 0) return;
        // Slow contacts don't bounce. Gravity adds about 0.1 m/s in each frame, and giving that
        // back would keep a resting tool hopping.
        const float bounce = speed.z < -0.6f ? heavy.setup->restitution : 0;
        const float push = -(1 + bounce) * speed.z / heavy.weight.Yields(offset, {0, 0, 1});
        const Vec3 slide = Raise(speed.Flat(), 0), along = Unit(slide);
        // The smaller of what friction allows and what stops this foot's slide, so braking doesn't
        // drive it backwards.
        const float brake =
            std::min(heavy.setup->friction * push, Length(slide) / heavy.weight.Yields(offset, along));
        heavy.Push(offset, Vec3{0, 0, push} - along * brake);
    });
    // A fifth of the depth in each round. After 8 rounds 0.8^8, about 17 %, is left if nothing
    // else pushes, so a tool rises gently instead of jumping.
    tool.position.z += deepest * 0.2f;
    heavy.lies |= deepest > 0;
}

/// Feet of one tool that are in the other push both apart.
void StandOn(Heavy& one, Heavy& other) {
    ForEachFoot(*one.tool, *one.setup, Rounding, [&](const ToolFoot& foot) {
        const Vec3 middle = one.tool->position + foot.offset;
        const Surface surface = SurfaceOf(other.setup->shapes, *other.tool, *other.setup, middle);
        const Vec3 out = surface.normal;
        const float depth = foot.radius - surface.distance;
        if (depth <= 0) return;
        one.lies = other.lies = true;
        // Only 3 % of the depth, at most 2 mm, for each foot: 0.05 m deep gives 1.5 mm, 0.1 m is
        // cut to 2 mm. The speeds do the main work; larger shifts would shake a stack.
        const float softly = std::min(0.03f * depth, 0.002f);
        if (one.isFree) one.tool->position += out * softly;
        if (other.isFree) other.tool->position -= out * softly;

        const Vec3 point = middle - out * foot.radius;
        // Both arms lead to the same point, and both tools get the same impulse with opposite
        // signs, so momentum is kept between two free ones.
        const Vec3 arm = point - one.tool->position, otherArm = point - other.tool->position;
        const Vec3 speed = one.SpeedAt(arm) - other.SpeedAt(otherArm);
        const float into = -Dot(speed, out);
        if (into <= 0) return;
        const auto yields = [&](Vec3 way) {
            // Both sides give way, so their yields add up; beside a sleeping or fixed tool nearly
            // all of it comes from the free one.
            return one.weight.Yields(arm, way) + other.weight.Yields(otherArm, way);
        };
        const float bounce = into > 0.6f ? std::min(one.setup->restitution, other.setup->restitution) : 0;
        const float push = (1 + bounce) * into / yields(out);
        const Vec3 slide = speed + out * into, along = Unit(slide);
        const float brake = std::min(one.setup->friction * push, Length(slide) / yields(along));
        const Vec3 impulse = out * push - along * brake;
        one.Push(arm, impulse);
        other.Push(otherArm, -impulse);
    });
}

bool IsMoving(const Tool& tool) {
    return Length(tool.velocity) > 0.15f || Length(tool.spin) > 0.4f;
}

bool IsSolid(const Heavy& heavy) {
    return heavy.setup->collides && heavy.setup->kind != ToolSetup::VanishesWhenTouched;
}

// Tests only the feet of `one` against the surface of `other`, which is why `WakeBy` asks both
// ways round. A gap under 3 cm still counts as touching.
bool Touch(const Heavy& one, const Heavy& other) {
    constexpr float Near = 0.03f;
    bool touch = false;
    ForEachFoot(*one.tool, *one.setup, Rounding, [&](const ToolFoot& foot) {
        const Vec3 middle = one.tool->position + foot.offset;
        const Surface surface = SurfaceOf(other.setup->shapes, *other.tool, *other.setup, middle);
        touch = touch || surface.distance < foot.radius + Near;
    });
    return touch;
}

/// Whoever sleeps wakes when somebody at his side moves.
void WakeBy(Heavy& sleeper, const Heavy& other) {
    // The cheap tests come first. `other` may also be a tool on a path, since `FollowPath` gives
    // it a velocity.
    if (sleeper.tool->awake || !sleeper.setup->MovesFreely() || !IsMoving(*other.tool)) return;
    if (!Touch(sleeper, other) && !Touch(other, sleeper)) return;
    sleeper.tool->awake = true;
    sleeper.tool->quiet = 0;
    sleeper.Find();
}

void GoOn(Heavy& heavy) {
    Tool& tool = *heavy.tool;
    // Applied 100 times a second: after one second a lying tool keeps about 22 % of its velocity,
    // one in the air about 82 %.
    tool.velocity *= heavy.lies ? 0.985f : 0.998f;
    tool.spin *= heavy.lies ? 0.93f : 0.995f;   // grass swallows rocking
    tool.velocity = Limit(tool.velocity, 50);
    tool.spin = Limit(tool.spin, 40);
    // Uses the velocity after all contacts are settled, so a push acts in the same frame.
    tool.position += tool.velocity * FrameTime;
    tool.rotation = Unit(Rotation(tool.spin * FrameTime) * tool.rotation);
    tool.quiet = IsMoving(tool) ? 0 : tool.quiet + 1;
    // 30 frames are 0.3 s. A tool at the top of its flight is slower than 0.15 m/s for only about
    // 3 frames, so it doesn't fall asleep in the air.
    if (tool.quiet < 30) return;
    tool.awake = false;
    // What is left would otherwise count as a speed in later contacts although the tool no longer
    // moves.
    tool.velocity = tool.spin = {};
}

// `pairs` points into `all` of the same object, so a copy would still refer to the first one.
struct Heavies {
    int count = 0, pairCount = 0;
    std::array<Heavy, MaxTools> all;
    std::array<std::array<Heavy*, 2>, MostPairs> pairs;

    Heavies(State& state, const Setup& setup) {
        for (int i = 0; i < state.tools.count; ++i) {
            if (state.tools.all[i].gone) continue;
            all[count] = {&state.tools.all[i], &setup.tools[i]};
            all[count++].Find();
        }
        // Only after all tools are found, since `Pair` compares their reaches.
        for (int a = 0; a < count; ++a)
            for (int b = a + 1; b < count; ++b) Pair(all[a], all[b]);
    }

    void Pair(Heavy& one, Heavy& other) {
        if (!one.setup->MovesFreely() && !other.setup->MovesFreely()) return;
        if (Distance(one.tool->position, other.tool->position) > one.weight.reach + other.weight.reach)
            return;
        if (!IsSolid(one) || !IsSolid(other) || pairCount == MostPairs) return;
        // Waking comes before the test of `isFree`, so a sleeper that is touched takes part at
        // once. Two that stay asleep make no pair and cost nothing in the rounds.
        WakeBy(one, other);
        WakeBy(other, one);
        if (one.isFree || other.isFree) pairs[pairCount++] = {&one, &other};
    }
};

}   // namespace

Weight WeightOf(const Tool& tool, const ToolSetup& setup) {
    // Distance from the middle to the farthest foot. The least value keeps the inertia of a tiny
    // tool from vanishing.
    float reach = 0.05f;
    ForEachFoot(tool, setup, 0,
                [&](const ToolFoot& foot) { reach = std::max(reach, Length(foot.offset) + foot.radius); });
    if (!setup.MovesFreely()) return {1e9f, 1e9f, reach};
    // One inertia for all axes: a cube with sides of 1 m and 10 kg has a reach of 0.866 and gets
    // 0.35 * 10 * 0.75 = 2.6.
    return {setup.mass, 0.35f * setup.mass * reach * reach, reach};
}

void TumbleTools(State& state, const Setup& setup) {
    bool isAnyFree = false, isAnyBusy = false;
    for (int i = 0; i < state.tools.count; ++i) {
        const Tool& tool = state.tools.all[i];
        isAnyFree |= setup.tools[i].MovesFreely() && !tool.gone;
        // A moving tool on a path counts as busy too, because it may run into sleepers.
        isAnyBusy |= tool.awake || IsMoving(tool);
    }
    if (!isAnyFree || !isAnyBusy) return;

    Heavies heavies(state, setup);
    const auto forEachFree = [&](auto&& act) {
        for (int i = 0; i < heavies.count; ++i)
            if (heavies.all[i].isFree) act(heavies.all[i]);
    };
    // Before the rounds, so that contacts cancel it in the same frame; added afterwards, it would
    // make standing tools sink.
    forEachFree([](Heavy& heavy) { heavy.tool->velocity.z -= 9.81f * FrameTime; });
    // Settling one contact disturbs its neighbours. Repetition lets the load of the upper tools
    // reach the grass.
    for (int round = 0; round < Rounds; ++round) {
        forEachFree(StandOnGrass);
        for (int i = 0; i < heavies.pairCount; ++i) {
            const auto [one, other] = heavies.pairs[i];
            StandOn(*one, *other);
            StandOn(*other, *one);
        }
    }
    forEachFree(GoOn);
}

}   // namespace football
