/*
 * Plays a take through once, frame by frame, from a run-up before its start to a margin behind its
 * end, and keeps what every frame showed. Within a frame the actors move first, then the props
 * follow the hands that hold them, and may bend the arms in turn; only then are the poses stored.
 * Later questions about a time are answered by mixing the two stored frames around it, so they can
 * be asked in any order and cost no new simulation.
 */
#include "tools/contentc/cutscenes/Performance.h"

#include "tools/contentc/cutscenes/Actor.h"
#include "tools/contentc/cutscenes/Spots.h"

namespace content::cutscene {

using namespace football;

namespace {

constexpr float ballRadius = 0.11f;
constexpr float juggleBeat = 0.5f;   // seconds from foot to foot, as the gesture has it

/// A prop on its way through a take: where it was put, until somebody takes it.
class Carried {
public:
    explicit Carried(const Prop& prop) : prop(prop), now{prop.place, {}, 1} {
        if (prop.angle) now.turned = Rotation({0, 0, Radians(*prop.angle)});
    }

    // Takes the latest hold whose time has come, from whichever actor. Of two at the same time the
    // first in the list wins. In the run-up the cues at 0 count already, so a thing held from the
    // start is in the hand before the take begins.
    void Step(float time, std::vector<Actor>& actors) {
        for (Actor& actor : actors)
            for (const Cue& cue : actor.role.cues)
                if (cue.kind == Cue::Kind::Hold && cue.aim.name == prop.Root() &&
                    cue.time <= std::max(time, 0.f) && (!hold || cue.time > hold->time)) {
                    hold = &cue;
                    holder = &actor;
                    // The way to the new hand starts where the thing is now, so it does not jump
                    // at a handover.
                    from = now.place;
                }
        if (prop.riseSeconds > 0) now.risen = Mix(0.2f, 1, Smooth((time - prop.riseAt) / prop.riseSeconds));
        if (!hold) return;
        // A hold at 0 is complete at once, also in the run-up, where `time` is negative.
        const float share = hold->time == 0 ? 1 : Clamp01((time - hold->time) / hold->arcSeconds);
        const bool flies = hold->arcHeight > 0;
        // For a thing in flight the hands wait until the last quarter: at a share of 0.75 they
        // have not begun to reach, at 1 they are there.
        const Vec3 held = Held(time, flies ? Smooth(4 * share - 3) : Smooth(share));
        // The arc is a parabola that is 0 at both ends and `arcHeight` in the middle: with a
        // height of 2 m, a share of 0.25 adds 1.5 m.
        now.place = Mix(from, held, flies ? share : Smooth(share)) +
                    Vec3{0, 0, 4 * hold->arcHeight * share * (1 - share)};
    }

    const Prop& prop;
    Performance::Thing now;

private:
    bool IsRound() const { return prop.form == "ball" || prop.form == "anchor" || prop.form == "coin"; }

    /// Also brings the hands there, `share` of the way.
    Vec3 Held(float time, float share) {
        // Taken before any arm is bent, so the second hand's goal does not depend on what the
        // first one did.
        const Joints body = holder->Body();
        const Vec2 ahead = holder->Ahead(), left = LeftOf(ahead);
        switch (hold->grip) {
            case Grip::Both: {
                const Vec3 middle = Mix(PalmOf(body, LeftHand), PalmOf(body, RightHand), 0.5f);
                const float half = IsRound()              ? ballRadius + 0.02f
                                   : prop.form == "shirt" ? 0.36f * prop.size
                                                          : 0.1f;
                for (const Bone hand : {LeftHand, RightHand}) {
                    const Vec3 palm = middle + Raise(left * (hand == LeftHand ? half : -half), 0);
                    // The arm is led by the hand's joint, so the goal is moved back by the way
                    // from joint to palm.
                    ReachWithArm(holder->pose, RestHeight, hand == RightHand,
                                 palm - (PalmOf(body, hand) - body.at[hand]), share);
                }
                // The place of a ball is its middle, that of other things their foot, which hangs
                // below the hands: for a shirt of size 0.8 by 0.74 m.
                const float below = IsRound() ? 0 : prop.form == "shirt" ? 0.92f : 0.22f;
                return middle + Raise(ahead * 0.03f, -below * prop.size);
            }
            case Grip::Hip: {
                // Offsets in the chest's own axes, so the ball leans and turns with him.
                const Vec3 ball = body.at[Chest] + body.turned[Chest] * Vec3{-0.265f, -0.07f, 0};
                ReachWithArm(holder->pose, RestHeight, 1,
                             ball + body.turned[Chest] * Vec3{-0.09f, -0.06f, -0.07f}, share);
                return ball;
            }
            case Grip::Cradle: {   // on the left forearm, the right hand before it
                const Vec3 ball = Mix(body.at[LeftForearm], body.at[LeftHand], 0.55f) +
                                  Raise(ahead * 0.04f, ballRadius + 0.03f);
                ReachWithArm(holder->pose, RestHeight, 1,
                             ball + Raise(ahead * (ballRadius + 0.02f) - left * 0.09f, -0.03f), share);
                return ball;
            }
            case Grip::Feet: {
                // At each whole beat the ball is at a foot, 0.45 m up, and halfway between at 0.83
                // m. The cosine changes sign from beat to beat, which sends it from one side to
                // the other.
                const float beats = (time - hold->time) / juggleBeat, flown = beats - std::floor(beats);
                const Vec2 below = ahead * 0.47f - left * (0.1f * std::cos(Pi * beats));
                return Raise(holder->Position() + below, 0.45f + 4 * 0.38f * flown * (1 - flown));
            }
            case Grip::Whirl:   // flies out from the hand, nearly level
                now.turned = Rotation({0, 0, 2 * Pi * 1.9f * time}) * Rotation({0, Radians(78), 0}) *
                             Rotation({0, 0, Radians(60)});
                return PalmOf(body, RightHand);
            case Grip::Staff: {   // leans half as far as the forearm that holds it; its cloth lies across his
                                  // way
                const Vec3 palm = PalmOf(body, RightHand),
                           up = Unit(Unit(body.at[RightHand] - body.at[RightForearm]) + Vec3{0, 0, 0.8f});
                const float flutter = 0.35f * std::sin(11 * time);
                now.turned = RotationBetween({0, 0, 1}, up) *
                             Rotation({0, 0, std::atan2(ahead.x, -ahead.y) + flutter});
                // The palm grips it at 55% of its length; the place wanted is its foot.
                return palm - up * (0.55f * prop.size);
            }
            default:
                return InOneHand(body, hold->grip == Grip::Left ? LeftHand : RightHand);
        }
    }

    Vec3 InOneHand(const Joints& body, Bone hand) const {
        // A ball rests on the palm with its middle half its size higher; other things are gripped
        // a tenth of their height above their foot.
        return PalmOf(body, hand) + Vec3{0, 0, IsRound() ? prop.size / 2 : -0.1f * prop.size};
    }

    // Both point into the actors given to `Step`, so that list must stay in place from frame to
    // frame.
    const Cue* hold = nullptr;
    Actor* holder = nullptr;
    Vec3 from;
};

/// The two frames round a moment, and how far it lies between them.
template <class State>
std::tuple<const State&, const State&, float> FramesAround(const std::vector<State>& frames, float time) {
    // The upper limit leaves a frame behind the one found: of 100 frames the last pair is 98 and
    // 99. Times outside the simulated span get its first or last pose.
    const float at = std::clamp((time + Actor::runUp) / FrameTime, 0.f, float(frames.size()) - 1.001f);
    const auto before = static_cast<size_t>(at);
    return {frames[before], frames[before + 1], at - float(before)};
}

}   // namespace

Performance::Performance(const Take& take) : take(take), men(take.roles.size()), things(take.props.size()) {
    std::vector<Actor> actors(take.roles.begin(), take.roles.end());
    std::vector<Carried> carried(take.props.begin(), take.props.end());
    const auto actorCalled = [&](const std::string& name) -> const Actor& {
        return actors[std::ranges::find(take.roles, name, &Role::name) - take.roles.begin()];
    };
    // Props are looked up before people, at half their size above their place. Actors step before
    // the props do, so they look at where a thing was one frame ago.
    const Actor::Find find = [&](const std::string& name) {
        for (const Carried& thing : carried)
            if (thing.prop.Root() == name) return thing.now.place + Vec3{0, 0, thing.prop.size / 2};
        return actorCalled(name).Body().Skull();
    };

    for (int frame = 0; float(frame) * FrameTime <= Actor::runUp + take.seconds + margin; ++frame) {
        const float time = float(frame - std::lround(Actor::runUp / FrameTime)) * FrameTime;
        // Three passes, not one: when somebody greets or touches another, everybody has already
        // taken his step for this frame.
        for (Actor& actor : actors) actor.Step(time, find);
        for (Actor& actor : actors) actor.Greet(time, actorCalled);
        for (Actor& actor : actors) actor.Touch(time, actorCalled);
        for (size_t prop = 0; prop < carried.size(); ++prop) {
            carried[prop].Step(time, actors);
            things[prop].push_back(carried[prop].now);
        }
        // Stored after the props, because holding one still changes its holder's arms.
        for (size_t role = 0; role < actors.size(); ++role)
            men[role].push_back({actors[role].pose, actors[role].smile});
    }
}

Performance::Man Performance::ManAt(size_t role, float time) const {
    const auto [before, after, share] = FramesAround(men[role], time);
    // The smile stays that of the earlier frame; only place and bones are mixed.
    Man man = before;
    man.pose.place = Mix(before.pose.place, after.pose.place, share);
    for (int bone = 0; bone < BoneCount; ++bone)
        man.pose.bones[bone] = Mix(before.pose.bones[bone], after.pose.bones[bone], share);
    return man;
}

Performance::Thing Performance::ThingAt(size_t prop, float time) const {
    const auto [before, after, share] = FramesAround(things[prop], time);
    Thing thing{Mix(before.place, after.place, share), before.turned, Mix(before.risen, after.risen, share)};
    // Two turns are needed for a mix. Where only one frame has one, the earlier frame decides.
    if (before.turned && after.turned) thing.turned = Mix(*before.turned, *after.turned, share);
    return thing;
}

}   // namespace content::cutscene
