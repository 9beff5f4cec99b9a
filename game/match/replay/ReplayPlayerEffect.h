#pragma once

#include <vector>

#include "runtime/draw/Renderer.h"

/// The ghost of one player in a rewind: triangles of his pose that leave it one after another and stream back
/// along his way.
class ReplayPlayerEffect : public rt::Component {
public:
    /// Upper bounds for a triangle, as shares of the whole effect.
    struct Timing {
        float maxWaitingDuration, maxMovingDuration;
    };

    /// From all of his skinned meshes that are seen, without his shadow. Goes to where he stands.
    void SetupFromMesh(const rt::Object& player, Timing timing);
    void SetPath(std::vector<rt::Vec3> inWorld);   // a point for each frame
    void Transition(float percent);                // 0 to 1

private:
    struct TriangleData {
        float waitingDuration, movingDuration;
        uint32_t first;   // of its three corners
    };

    std::vector<rt::Vec3> _fromVertices, _currentVertices;
    std::vector<rt::Vec3> _frames;   // from where he stands
    std::vector<TriangleData> _triangleDataArray;
};
