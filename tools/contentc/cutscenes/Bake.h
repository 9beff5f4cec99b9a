#pragma once

#include "runtime/motion/Timeline.h"
#include "tools/contentc/cutscenes/Shots.h"

namespace content::cutscene {

/// A script, played and sampled.
struct Baked {
    enum class Kind { Man, Prop, Effect, Camera, Markers };
    /// What a track of the timeline is bound to.
    struct Cast {
        Kind kind;
        const Prop* prop = nullptr;
        const Marker* effect = nullptr;
    };

    rt::Timeline timeline;
    std::vector<Cast> cast;   // one for each track; points into the script
    std::vector<Flaw> flaws;
};

/// Every track has the first stage as its offset, so that the scene can be moved as a whole and hands still
/// meet.
Baked Bake(const Script& script);

/// The bones that a man's track turns, as the player template names them, in the match engine's order. The
/// first is the man himself.
extern const std::array<const char*, football::BoneCount> boneNames;

}   // namespace content::cutscene
