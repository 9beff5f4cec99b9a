/*
 * Gathers a take's sounds as timed markers, from its sampled poses and from its cues. For each
 * role it listens for feet that come down, then adds a catch for each ball he takes hold of and
 * the noises of his gestures. The markers come in role by role, so they are sorted by time before
 * the last pass, which needs that order to drop a sound that follows too soon on its own like. The
 * result is thus in order of time.
 */
#include "tools/contentc/cutscenes/Foley.h"

#include <map>

#include "runtime/core/Random.h"
#include "tools/contentc/cutscenes/Actor.h"
#include "tools/contentc/cutscenes/Shots.h"

namespace content::cutscene {

using namespace football;

namespace {

struct Noise {
    const char* sound;
    float after = 0;   // seconds from the cue on
    float every = 0;   // 0: once
};
const std::map<std::string_view, Noise> ofGestures{
    {"slide", {"sfx_tackle"}},
    {"fall", {"sfx_tackle", 0.25f}},
    {"flip", {"sfx_ball_receive_1", 1}},
    {"juggle", {"sfx_move_3", 0, 0.5f}},
    {"clap", {"NoviceClap"}},
    {"clap_high", {"NoviceClap"}},
    {"toss", {"GetTrainingCoin"}},
    {"write", {"LevelStartPopupClose"}},
    {"show", {"LevelStartPopupClose_2"}},
};

bool IsBall(const Prop& prop) {
    return prop.form == "ball" || prop.form == "anchor";
}

/// The moments at which he sets a foot down while he walks or runs.
void HearSteps(const Performance& performance, size_t role, std::vector<Marker>& sounds) {
    constexpr float step = 1 / 60.f, lift = 0.05f, slowest = 0.8f;   // s, m, m/s
    const Take& take = performance.take;
    // The seed is the role's place alone, so a take sounds the same on each build.
    rt::Random chance(role + 1);   // by foot, he would limp
    for (const Bone foot : {LeftFoot, RightFoot}) {
        float before = 0, highest = 0;
        bool falls = false;
        for (float time = 0; time < take.seconds; time += step) {
            const Pose& pose = performance.ManAt(role, time).pose;
            const float height = Joints(pose, RestHeight).at[foot].z;
            const bool isSeen = std::ranges::count(ShotAt(take, time).subjects, take.roles[role].name) > 0;
            // In a sixtieth of a second he must cover more than 1.3 cm of ground, or he counts as
            // standing.
            const bool isMoving =
                Length((pose.place - performance.ManAt(role, time - step).pose.place).Flat()) >
                slowest * step;
            // A foot lands where it stops falling, if it had been more than 5 cm higher. The peak
            // then starts anew from the ground, even when the step is not heard, so that each step
            // is measured by its own lift.
            if (falls && height >= before && highest - before > lift) {
                if (isSeen && isMoving)
                    sounds.push_back(
                        {.time = time, .name = chance.Int(0, 2) == 0 ? "sfx_step_1" : "sfx_step_2"});
                highest = before;
            }
            falls = height < before;
            highest = std::max(highest, height);
            before = height;
        }
    }
}

}   // namespace

std::vector<Marker> FoleyOf(const Performance& performance) {
    const Take& take = performance.take;
    std::vector<Marker> sounds;
    for (size_t role = 0; role < take.roles.size(); ++role) {
        HearSteps(performance, role, sounds);
        for (const Cue& cue : take.roles[role].cues) {
            // A ball held from the start was never caught. Others sound when their flight ends,
            // not when it begins.
            if (cue.kind == Cue::Kind::Hold && cue.time > 0 &&
                std::ranges::any_of(take.props, [&](const Prop& prop) {
                    return IsBall(prop) && prop.Root() == cue.aim.name;
                }))
                sounds.push_back({.time = cue.time + cue.arcSeconds, .name = "sfx_ball_receive_1"});
            for (const Clip& clip : cue.clips) {
                const auto noise = ofGestures.find(clip.name);
                if (noise == ofGestures.end()) continue;
                const auto& [sound, after, every] = noise->second;
                for (float time = cue.time + after; time < take.seconds; time += every) {
                    sounds.push_back({.time = time, .name = sound});
                    // Without a repeat `time` would never advance.
                    if (every == 0) break;
                }
            }
        }
    }
    // Ten who clap are one applause.
    std::ranges::sort(sounds, {}, &Marker::time);
    // Remembers the last sound kept, not the last one dropped: of claps at 0, 1 and 2 s the second
    // goes, and the third stays, as it is 2 s from the first.
    std::map<std::string, float> last;
    std::erase_if(sounds, [&](const Marker& sound) {
        const float apart = sound.name == "NoviceClap" ? 1.6f : 0.12f;
        const auto known = last.find(sound.name);
        const bool isSame = known != last.end() && sound.time - known->second < apart;
        if (!isSame) last[sound.name] = sound.time;
        return isSame;
    });
    return sounds;
}

}   // namespace content::cutscene
