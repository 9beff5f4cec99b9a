/*
 * Collects figures on how bodies and ball move from one frame of a match to the next. Look is the
 * only way in: it poses each man, compares him with his pose of the frame before, then looks at
 * pairs, the ball and this frame's touches. All measurements end in Add, which counts a sample,
 * marks it bad above its limit and remembers the worst with its place. Frames have to come one
 * after another, as a gap drops what is known of the men. Print shows the totals at the end.
 */
#pragma once

#include <array>
#include <cmath>
#include <cstdio>
#include <map>
#include <string>

#include "football/link/Setup.h"
#include "football/world/State.h"
#include "tools/common/Limbs.h"

/// Measures what a player would notice about bodies: jumps, sliding feet, men inside each other or the
/// ground, touches that miss. Show it every frame of a match.
class BodyCheck {
public:
    bool talks = false;   // prints everything out of bounds as it comes

    struct Shares {
        long count = 0, bad = 0;
        float worst = 0;
        std::string where;   // of the worst
        // A fraction from 0 to 1, which Print turns into percent; 0 when nothing was measured, to
        // avoid dividing by zero.
        double Bad() const { return count ? static_cast<double>(bad) / static_cast<double>(count) : 0; }
    };
    Shares steps;      // root, m a frame; bad above 0.11
    Shares turns;      // fastest bone of a man, degrees a frame; bad above 25
    Shares cheers;     // the same of a scorer after his goal
    Shares stances;    // drift of a standing foot, m; bad above 0.01
    Shares overlaps;   // two who are near: how deep in each other, m; bad above 0.05
    Shares deep;       // joints below the grass, m; bad above 0.03
    Shares jumps;      // ball: m beyond its speed; bad above 0.02
    std::map<football::Action, Shares> touches;   // what was missing, m; bad above 0.01, for headers 0.04

    void Look(const football::State& state, const football::Setup& setup) {
        // After a gap or in another match the old poses say nothing about speed, so everybody
        // starts anew and is compared from the next frame on.
        if (state.frame != lastFrame + 1) men = {};
        const bool follows = state.frame == lastFrame + 1;
        lastFrame = state.frame;
        // Has to run before LookAtPairs, which takes the poses of this frame from `men`.
        for (int man = 0; man < state.Count(); ++man) LookAtMan(state, setup, man);
        LookAtPairs(state, setup);
        // A ball in somebody's hands moves with him and not by its own speed, so it is left out.
        if (follows && state.inHands < 0) LookAtBall(state, setup);
        // Stored after the comparison, and also when there was none, so that the next frame finds
        // its predecessor.
        ball = state.ball;
        for (int i = 0; i < state.eventCount; ++i)
            if (state.events[i].kind == football::Event::Contact) LookAtTouch(state, state.events[i]);
    }

    void Print() const {
        const auto print = [](const std::string& name, const Shares& shares) {
            std::printf("%-30s %9ld  bad %7.3f %%  worst %.3f  %s\n", name.c_str(), shares.count,
                        100 * shares.Bad(), shares.worst, shares.where.c_str());
        };
        print("root faster than 0.11 m", steps);
        print("bone faster than 25 degrees", turns);
        print("... of the scorer, cheering", cheers);
        print("standing foot drifts 1 cm", stances);
        print("men 5 cm in each other", overlaps);
        print("joints 3 cm in the ground", deep);
        print("ball jumps 2 cm", jumps);
        // Lists only actions that had a touch, because an entry arises with the first one.
        for (const auto& [action, shares] : touches)
            print("touch by action " + std::to_string(int(action)), shares);
    }

private:
    struct Stance {
        bool stands = false;
        football::Vec3 start, last;
        float drift = 0;
    };
    struct Seen {
        bool valid = false;
        football::Pose pose;
        Stance feet[2];
    };

    void Add(const char* what, Shares& shares, float value, float limit, const std::string& where) {
        ++shares.count;
        // A value right at the limit still passes.
        if (value > limit) ++shares.bad;
        if (value > limit && talks) std::printf("%s %.3f %s\n", what, value, where.c_str());
        // Of equal values the first keeps its place. As `worst` starts at 0, a measure that never
        // rises above it leaves `where` empty.
        if (value > shares.worst) shares.worst = value, shares.where = where;
    }

    static std::string Place(const football::State& state, int man) {
        const football::ActionProgress& act = state.players[man].body.act;
        char text[96];
        // The last number counts frames from the contact of his action: -3 is three frames before
        // it, 2 is two after. Without an action it is 0.
        std::snprintf(text, sizeof text, "(frame %d man %d action %d at %d)", state.frame, man,
                      int(act.action), act.action == football::Action::None ? 0 : state.frame - act.contact);
        return text;
    }

    static float FastestBone(const football::Pose& a, const football::Pose& b) {
        // Starting at 1 also keeps a product that rounding has pushed above 1 away from acos,
        // which has no result there.
        float least = 1;
        for (int bone = football::Hips; bone < football::BoneCount; ++bone) {
            const football::Quat &p = a.bones[bone], &q = b.bones[bone];
            // The smaller this product, the larger the turn between the two rotations. Its sign is
            // dropped because q and -q are the same rotation.
            least = std::min(least, std::fabs(p.x * q.x + p.y * q.y + p.z * q.z + p.w * q.w));
        }
        // The product is the cosine of half the angle, hence the 2: about 0.976 gives 25 degrees.
        return football::Degrees(2 * std::acos(least));
    }

    void LookAtMan(const football::State& state, const football::Setup& setup, int man) {
        using namespace football;
        const Player& player = state.players[man];
        const Pose pose = PosePlayer(state, setup, man);
        const Joints joints(pose, setup.players[man].height);
        Seen& seen = men[man];
        const std::string where = Place(state, man);
        // Needs a pose from the frame before; in his first frame a man is only stored.
        if (seen.valid) {
            Add("step", steps, Distance(pose.place, seen.pose.place), 0.11f, where);
            const float fastest = FastestBone(pose, seen.pose);
            Add("turn", turns, fastest, 25, where);
            // The scorer's turns count here in addition to `turns`, not instead.
            if (man == state.play.scorer) Add("cheer", cheers, fastest, 25, where);
        }
        for (int leg = 0; leg < 2; ++leg) {
            Stance& stance = seen.feet[leg];
            const Vec3 ankle = joints.at[leg == 0 ? LeftFoot : RightFoot];
            // A foot stands when the man is on his feet, the ankle is below 11 cm and its height
            // has changed by less than 1 mm since the last frame. A foot gliding along at one
            // height still counts as standing, and that is how sliding is found.
            const bool stands =
                player.onFeet && seen.valid && ankle.z < 0.11f && std::fabs(ankle.z - stance.last.z) < 0.001f;
            if (stands && !stance.stands) stance.start = ankle, stance.drift = 0;
            // The farthest distance from where the stance began, not the length of the way: a foot
            // that slips 2 cm and comes back has drifted 2 cm. Height is left out.
            if (stands) stance.drift = std::max(stance.drift, Distance(ankle.Flat(), stance.start.Flat()));
            // Counted once, when the foot leaves its stance, so a long stance weighs no more than
            // a short one.
            if (!stands && stance.stands) Add("slide", stances, stance.drift, 0.01f, where);
            stance.stands = stands;
            // Kept for a moving foot too, as the next frame compares heights with it.
            stance.last = ankle;
        }
        float lowest = 0;
        // Turns depth into a positive number: a joint at z = -0.04 gives 0.04, and a man wholly
        // above the grass gives 0. Each man adds one sample a frame, for his deepest joint.
        for (int bone = Hips; bone < BoneCount; ++bone) lowest = std::max(lowest, -joints.at[bone].z);
        Add("deep", deep, lowest, 0.03f, where);
        // Must stay behind the comparisons above, which need the pose of the frame before.
        seen.pose = pose;
        seen.valid = true;
    }

    /// Also the officials.
    void LookAtPairs(const football::State& state, const football::Setup& setup) {
        using namespace football;
        // Pairs farther apart are not counted at all, so the share of bad ones is among men who
        // are near each other.
        constexpr float Near = 1.2f;   // m between their hips
        // Players come first and the officials after them, for whom there are three more places.
        std::array<Limbs, MaxPlayers + 3> bodies;
        const int all = state.Count() + static_cast<int>(state.officials.size());
        for (int one = 0; one < all; ++one) {
            // Negative for players. With 22 of them, index 22 is official 0.
            const int official = one - state.Count();
            bodies[one] = official < 0 ? LimbsOf(men[one].pose, setup.players[one].height)
                                       : LimbsOf(PoseOfficial(state, official), RestHeight);
            // Takes each pair once, and the bodies of lower index are already built. The upper
            // bound keeps officials from being compared with each other.
            for (int other = 0; other < std::min(one, state.Count()); ++other)
                if (Distance(bodies[one][0].a, bodies[other][0].a) < Near)
                    Add("overlap", overlaps, Overlap(bodies[one], bodies[other]), 0.05f,
                        Place(state, other) + (official < 0 ? Place(state, one) : " referee"));
        }
    }

    void LookAtBall(const football::State& state, const football::Setup& setup) {
        using namespace football;
        // Takes the height as at least the ball's radius, so that a centre dipping lower makes no
        // jump.
        const auto shown = [&](const Ball& b) {
            return Raise(b.position.Flat(), std::max(b.position.z, setup.ballRules.radius));
        };
        // The faster of both frames counts, so a kick or a bounce in between, which changes the
        // speed at once, is not taken for a jump.
        const float fastest = std::max(Length(ball.velocity), Length(state.ball.velocity));
        const std::string where = "(frame " + std::to_string(state.frame) + ")";
        Add("jump", jumps, Distance(shown(state.ball), shown(ball)) - fastest * FrameTime, 0.02f, where);
    }

    void LookAtTouch(const football::State& state, const football::Event& event) {
        using namespace football;
        const Player& player = state.players[event.player];
        const ActionProgress& act = player.body.act;
        char text[160];
        // `notice` is the number of frames from the start of the action to its contact. The two
        // distances compare where he and the ball are with where the action expected them.
        std::snprintf(text, sizeof text, "(frame %d man %d notice %d root off %.2f ball off %.2f speed %.1f)",
                      state.frame, event.player, act.contact - act.start,
                      Distance(player.position.Flat(), act.meet), Distance(act.ball, state.ball.position),
                      Length(player.velocity));
        // The miss itself comes with the event; the text only explains the circumstances.
        Add("miss", touches[act.action], event.miss, act.action == Action::Header ? 0.04f : 0.011f, text);
    }

    int lastFrame = -1;
    football::Ball ball;
    // By the same index as the players of the state; officials have no entry, so their movement is
    // not measured.
    std::array<Seen, football::MaxPlayers> men;
};
