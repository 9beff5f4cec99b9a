/*
 * Look takes one frame of a match, poses every man and compares him with the pose kept from the
 * frame before, so it has to be shown frames in an unbroken row. Each finding is one value handed
 * to Shares::Add, which keeps only counts and the worst case with its place. LookAtFeet follows
 * standing feet over many frames, while touches come from the frame's contact events. Print writes
 * out the sums at the end.
 */
#include "tools/sheet/BodyCheck.h"

#include <cstdio>
#include <cstdlib>

using namespace football;

// A value equal to the limit is not bad. `worst` starts at 0, so `where` stays empty as long as no
// value is above 0.
void BodyCheck::Shares::Add(float value, float limit, const std::string& place) {
    ++count;
    if (value > limit) ++bad;
    if (value > worst) worst = value, where = place;
}

namespace {

float TurnBetween(const Quat& a, const Quat& b) {
    const float dot = std::fabs(a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w);
    return Degrees(2 * std::acos(std::min(dot, 1.0f)));
}

}   // namespace

// A stance is judged once, when it ends, by the farthest the ankle got from where it began; one
// still going on when the frames stop is not counted.
void BodyCheck::LookAtFeet(Seen& seen, const Joints& joints, bool onFeet, const std::string& where) {
    for (int leg = 0; leg < 2; ++leg) {
        auto& stance = seen.feet[leg];
        const Vec3 ankle = joints.at[leg == 0 ? LeftFoot : RightFoot];
        // `last` holds nothing real until the man has been seen once, hence `seen.valid`. A low
        // foot that rises or sinks by 1 mm or more in a frame is on its way, not standing.
        const bool stands =
            onFeet && seen.valid && ankle.z < 0.11f && std::fabs(ankle.z - stance.last.z) < 0.001f;
        if (stands && !stance.stands) stance.start = ankle, stance.drift = 0;
        if (stands) stance.drift = std::max(stance.drift, Distance(ankle.Flat(), stance.start.Flat()));
        if (!stands && stance.stands) stances.Add(stance.drift, 0.01f, where);
        stance.stands = stands;
        stance.last = ankle;
    }
}

void BodyCheck::Look(const State& state, const Setup& setup) {
    // After frame 57 only 58 goes on from it; with another number all men are forgotten, or the
    // leap from one match to the next would count as a jump.
    if (state.frame != lastFrame + 1) men = {};
    lastFrame = state.frame;
    for (int man = 0; man < state.Count(); ++man) {
        const Player& player = state.players[man];
        const Pose pose = PosePlayer(state, setup, man);
        const Joints joints(pose, setup.players[man].height);
        Seen& seen = men[man];
        const std::string where = "frame " + std::to_string(state.frame) + " man " + std::to_string(man) +
                                  " action " + std::to_string(int(player.body.act.action)) + " at " +
                                  std::to_string(state.frame - player.body.act.contact);
        if (seen.valid) {
            steps.Add(Distance(pose.place, seen.pose.place), 0.11f, where);
            float fastest = 0;
            int worst = 0;
            for (int bone = Hips; bone < BoneCount; ++bone) {
                const float turn = TurnBetween(pose.bones[bone], seen.pose.bones[bone]);
                if (turn > fastest) fastest = turn, worst = bone;
            }
            if (fastest > 25 && std::getenv("TURNS"))
                std::printf(
                    "turn bone %d action %d at %d: %.0f frame %d man %d speed %.1f rate %.1f leftAt %.2f air "
                    "%.2f planted %d push %.1f\n",
                    worst, int(player.body.act.action),
                    player.body.act.action != Action::None ? state.frame - player.body.act.contact : 0,
                    fastest, state.frame, man, Length(player.velocity), player.body.turnRate,
                    player.body.stride.feet[worst > 12].leftAt, player.body.stride.feet[worst > 12].air,
                    player.body.stride.feet[worst > 12].planted, Length(player.body.stride.push));
            if (fastest > 25 && std::getenv("TURNS") && worst >= LeftThigh) {
                const Bone foot = worst > 12 ? RightFoot : LeftFoot,
                           thigh = worst > 12 ? RightThigh : LeftThigh;
                const Joints before(seen.pose, setup.players[man].height);
                for (const Joints* j : {&before, &joints}) {
                    const Vec3 leg = j->turned[Hips].Inverse() * (j->at[foot] - j->at[thigh]);
                    std::printf("    leg %.3f %.3f %.3f long %.3f\n", leg.x, leg.y, leg.z, Length(leg));
                }
            }
            // One value a man and frame, that of his fastest bone, so the share is of men's frames
            // and not of bones.
            turns.Add(fastest, 25, where + " bone " + std::to_string(worst));
        }
        LookAtFeet(seen, joints, player.onFeet, where);
        float lowest = 0;
        for (int bone = Hips; bone < BoneCount; ++bone) lowest = std::max(lowest, -joints.at[bone].z);
        deep.Add(lowest, 0.03f, where);
        seen.pose = pose;
        seen.valid = true;
        // Only men of lower index are looked at, so a pair is counted once a frame.
        for (int other = 0; other < man; ++other)
            if (player.onFeet && state.players[other].onFeet) {
                const float gap = Distance(player.position.Flat(), state.players[other].position.Flat());
                // Being too near becomes a value above 0: a gap of 0.40 gives 0.05 and is bad, one
                // of 2 gives -1.55 and is only counted.
                gaps.Add(0.45f - gap, 0, where);
            }
    }
    for (int i = 0; i < state.eventCount; ++i) {
        const Event& event = state.events[i];
        if (event.kind != Event::Contact) continue;
        const Action action = state.players[event.player].body.act.action;
        const Player& player = state.players[event.player];
        const ActionProgress& act = player.body.act;
        char text[200];
        std::snprintf(text, sizeof text,
                      "frame %d man %d notice %d root off by %.2f ball off by %.2f speed %.1f", state.frame,
                      event.player, act.contact - act.start, Distance(player.position.Flat(), act.meet),
                      Distance(act.ball, state.ball.position), Length(player.velocity));
        if (std::getenv("TOUCHES")) std::printf("action %d miss %.2f %s\n", int(action), event.miss, text);
        touches[int(action)].Add(event.miss, action == Action::Header ? 0.04f : 0.01f, text);
    }
}

void BodyCheck::Print() const {
    const auto print = [](const char* name, const Shares& shares) {
        std::printf("%-28s %8ld  bad %7.3f %%  worst %.3f (%s)\n", name, shares.count, 100 * shares.Bad(),
                    shares.worst, shares.where.c_str());
    };
    print("root m a frame > 0.11", steps);
    print("bone degrees a frame > 25", turns);
    print("standing foot drifts > 1 cm", stances);
    print("men nearer than 0.45", gaps);
    print("joints below the grass > 3 cm", deep);
    for (const auto& [action, shares] : touches)
        print(("touch by action " + std::to_string(action)).c_str(), shares);
}
