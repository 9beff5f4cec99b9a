#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "football/bodies/Posture.h"

/// The library of motions: short clips of key poses, written as text in `assets/motions/` and compiled into
/// "res.dat". The list of their names, one a line, is "anims.txt"; a clip's number is its line, from 0.
namespace football {

/// The first clips in the list. The stride walks them; their names tell the game's recordings what a man
/// does.
enum class Gait { Idle, Walk, Jog, Run, Sprint, Backwards, Sideways, Turn, KeeperStance, KeeperStep, Count };

/// One motion, written for the right side. Frame 0 is the contact with the ball, or the start if there is
/// none.
struct Clip {
    enum Kind : uint8_t {
        Gait,    // only a name: the stride does the rest
        Upper,   // the trunk, head and arms; the legs go on walking
        Foot,    // also the right foot, on a path round the ball: ahead is where the ball will go
        Whole,   // everything; feet hang from the hips
    };
    static constexpr int Step = 2;   // frames from one sample to the next

    std::string name;
    Kind kind = Gait;
    int mirror = -1;   // number of the other side's clip; its poses are worked out
    bool isMirror = false;
    int first = 0, last = 0;   // frames
    std::vector<Posture> samples;

    /// Frames outside hold the first or last pose.
    Posture At(float frame) const;
};

struct Motions {
    std::vector<Clip> clips;

    /// -1 if there is none.
    int Find(std::string_view name) const;
    const Clip* Get(int number) const;

    /// "anims.txt"
    std::string Names() const;
};

/// Reads the text form; throws `std::runtime_error` that names the line.
Motions CompileMotions(std::string_view text);

/// "res.dat" and back. Anything unsound reads as false.
std::string PackMotions(const Motions& motions);
[[nodiscard]] bool UnpackMotions(std::span<const char> data, Motions& motions);

/// The motions that all matches play. Set them while none is running; without any, men still walk and kick.
void UseMotions(Motions motions);
const Motions& CurrentMotions();

}   // namespace football
