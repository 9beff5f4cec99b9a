#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "runtime/scene/Component.h"

namespace rt {
class Mesh;
}
namespace EngineMessages {
struct FrameDetail;
}

/// A knot of a net.
struct MeshVertex {
    static constexpr float MASS = 20, invMass = 1 / MASS, DRAG = 0.97f;

    int side = 0;   // a `WireSide::Side`
    rt::Vec3 position, previous, original;
    rt::Vec3 acceleration;

    void AddForce(rt::Vec3 force) { acceleration += force * invMass; }
    void Integrate(float timesq);
};

/// A thread between two knots, a little too short, so that the net stays taut.
struct WireConstraint {
    static constexpr float ELASTICITY = 1.2f;

    WireConstraint(int p1, int p2, float restDistance)
        : p1(p1), p2(p2), distance(restDistance / ELASTICITY) {}
    void SatisfyConstraints(std::vector<MeshVertex>& knots) const;

    int p1, p2;
    float distance;
};

/// One flat panel of a net: `col` by `row` meshes, its knots row by row.
struct WireSide {
    enum Side { Top, Left, Right, Back };

    Side side = Top;
    rt::Vec3 corner;           // of knot (0, 0)
    rt::Vec3 alongU, alongV;   // directions
    int col = 1, row = 1;
    float gridWidth = 0, gridHeight = 0;
    int first = 0;   // knots of the panels before it

    int Index(int u, int v) const { return first + u + v * (col + 1); }
};

/// The net of one goal, drawn as threads by the renderer on its object. In a match the engine moves it and
/// `UpdateVertices` shows the result; in the shooting practice it moves itself by `Simulate`.
///
/// Its own axes: x across the mouth, y up, z from the goal line into the net.
class GoalNet : public rt::Component {
public:
    /// The template that matches and the practice copy.
    static constexpr const char* TemplatePath = "Assets/GameData/GameItem/GoalNet";

    static void Describe(rt::Fields<GoalNet>& saved);

    /// `vertices`: the `arraysize` floats of both nets as the engine sends them, aligned or not; this net's
    /// begin at `startIndex`. Any other number than the net has knots leaves it as it hangs.
    void UpdateVertices(const void* vertices, int startIndex, int arraysize);
    /// Between two frames by `share` of the way, if there is a next one.
    void UpdateVertices(const EngineMessages::FrameDetail& frame, int startIndex,
                        const EngineMessages::FrameDetail* next = nullptr, float share = 0);

    /// One step of `time` seconds. The ball is in the net's own axes.
    void Simulate(rt::Vec3 ballPosition, rt::Vec3 ballVelocity, float time, bool ballTouchesNet,
                  bool ballIsInGoal);

    /// The knots as they hang now, with the triangles between them. None before the first update.
    const rt::Mesh* Cloth() const { return mesh.get(); }
    const std::vector<WireConstraint>& Constraints() const { return constraints; }

    rt::Vec3 size{7.3f, 2.5f, 2.3f};
    std::array<int, 3> gridSize{14, 4, 4};   // meshes across, in depth, in height
    bool visible = false;

private:
    void Enabled() override;
    void Start() override { Build(); }
    void BecameVisible() override { visible = true; }
    void BecameInvisible() override { visible = false; }

    void Build();
    void BuildPanels();
    void BuildCloth();
    void Wire(const WireSide& panel);
    void SewPanels();
    void KnitThreads();
    bool HasCrossed(int side, rt::Vec3 ball, bool ballIsInGoal) const;
    void WrapAround(rt::Vec3 ball, bool ballIsInGoal);
    bool TakeVertices(const void* vertices, int startIndex, int arraysize, float share);
    void Show();

    std::array<WireSide, 4> panels;
    std::vector<MeshVertex> meshVertices;
    std::vector<WireConstraint> constraints;   // in the solver's order
    std::vector<int> pins;
    std::shared_ptr<rt::Mesh> mesh, threads;
    std::vector<std::array<int, 2>> halfways;   // a finer thread is tied halfway between these knots
    std::vector<rt::Vec3> newvertices;          // the knots, then the halfways
    bool hasWarned = false;
};
