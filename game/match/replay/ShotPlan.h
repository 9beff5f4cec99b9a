#pragma once

#include <vector>

#include "game/match/replay/Footage.h"
#include "runtime/math/Shapes.h"

/// One picture of a replay: which moment of the clip it shows, and from where.
struct ReplayPicture {
    float moment = 0;   // between two of them in slow motion
    rt::Vec3 eye;
    float yaw = 0, pitch = 0;   // degrees, as `rt::Quat::Euler` takes them
    float lens = 0;             // vertical, degrees
};

/// A stretch of a replay without a cut.
struct ReplayShot {
    enum class Kind { Pass, Strike, Way, Net, Scorer };
    static constexpr int picturesASecond = 60;

    Kind kind = Kind::Strike;
    std::vector<ReplayPicture> pictures;
    std::vector<int> hidden;   // men who would stand in the way

    float Seconds() const { return static_cast<float>(pictures.size()) / picturesASecond; }
    ReplayPicture At(float second) const;
};

/// What its shots must reckon with besides the men.
struct ReplaySurroundings {
    float lens = 1;                   // how much of its usual angle one has
    std::vector<rt::Bounds> things;   // that may stand before it
};

/// Cuts a goal into up to five shots, as a broadcast shows it: the pass, the strike, the ball's way over the
/// scorer's shoulder, the net, and the scorer who celebrates.
///
/// All is known before the first picture. So each shot tries many places for the eye, judges each by what it
/// would show, and takes the best; and the camera turns without lag. `docs/cutscenes.md` has the measures.
/// `aspect`: width by height of the picture. `seen`: the shots that have shown it already; each new one looks
/// another way, from the other side of the ball's.
std::vector<ReplayShot> PlanShots(const Footage& footage, const GoalStory& story, float aspect,
                                  const ReplaySurroundings& around = {},
                                  const std::vector<ReplayShot>& seen = {});
