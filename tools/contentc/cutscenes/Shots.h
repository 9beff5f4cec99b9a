#pragma once

#include "runtime/draw/View.h"
#include "tools/contentc/cutscenes/Performance.h"

namespace content::cutscene {

/// The shot that runs at a moment of a take.
const Shot& ShotAt(const Take& take, float time);

/// Where its camera is then: on the stage, in the scene's axes.
rt::View Film(const Script& script, const Performance& performance, float time);

/// Where on the pitch a shot is taken from, and the way it looks, in degrees.
struct Sight {
    rt::Vec3 eye;
    float yaw;
};
/// Of each shot, in its middle.
std::vector<Sight> SightsOf(const Script& script);

struct Flaw {
    int line;
    std::string text;
};
/// What a director would call out: men who walk through each other, a subject who is hidden or out of the
/// picture, a camera behind the boards. Each once.
std::vector<Flaw> FindFlaws(const Script& script, const Performance& performance);

}   // namespace content::cutscene
