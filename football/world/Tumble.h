#pragma once

#include "football/world/ToolShapes.h"

/// Tools with a weight: they fall, lie on the grass and on each other, and knock each other over.
namespace football {

/// How hard a push at `offset` along `normal` turns and moves a weight. Its mass is spread evenly in a ball.
struct Weight {
    float mass, inertia;
    float reach;   // of the tool from its middle

    float Yields(Vec3 offset, Vec3 normal) const {
        const Vec3 turn = Cross(offset, normal);
        return 1 / mass + Dot(turn, turn) / inertia;
    }
    void Push(Tool& tool, Vec3 offset, Vec3 impulse) const {
        tool.velocity += impulse / mass;
        tool.spin += Cross(offset, impulse) / inertia;
    }
};

Weight WeightOf(const Tool& tool, const ToolSetup& setup);

/// One frame of all that are awake.
void TumbleTools(State& state, const Setup& setup);

}   // namespace football
