/*
 * Builds a goal net from four flat panels of knots, and moves it either by positions from the
 * engine or by a small simulation of its own. Build makes the knots, the cloth mesh, the
 * constraints and the visible threads once; both ways of moving call it first. Each then writes
 * knot positions to `newvertices`, and Show derives the halfway points and updates both meshes.
 * Engine frames leave `meshVertices` alone, so the simulation goes on from its own last state.
 */
#include "game/stadium/ground/GoalNet.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <numbers>
#include <span>

#include "game/gamedata/GameDataEffective.h"
#include "game/protocol/frame_generated.h"
#include "runtime/core/Log.h"
#include "runtime/draw/Renderer.h"

using rt::Vec3;

void MeshVertex::Integrate(float timesq) {
    // Verlet step: the velocity is implied by the distance moved since the previous position,
    // damped by DRAG.
    const Vec3 next = position + (position - previous) * DRAG + acceleration * timesq;
    previous = position;
    position = next;
}

void WireConstraint::SatisfyConstraints(std::vector<MeshVertex>& knots) const {
    const Vec3 delta = knots[p2].position - knots[p1].position;
    const float length = Length(delta);
    if (length == 0) return;
    // Each end takes half of the error. With a distance of 1 and knots 2 apart, the factor is (1 -
    // 1/2) * 0.5 = 0.25, so both move 0.5 and end up 1 apart. Knots that are too close get a
    // negative factor and are pushed apart.
    const Vec3 pull = delta * (1 - distance / length) * 0.5f;
    knots[p1].position += pull;
    knots[p2].position -= pull;
}

void GoalNet::Describe(rt::Fields<GoalNet>& saved) {
    saved("size", &GoalNet::size);
    saved("gridSize", &GoalNet::gridSize);
}

void GoalNet::Enabled() {
    auto* renderer = Get<rt::MeshRenderer>();
    if (!renderer || renderer->materials.empty()) return;
    const bool isTraining = PZ::GameDataEffective::Now().DailyTraining;
    renderer->OwnMaterial().values.SetColor("_Color", isTraining ? rt::Color::Hex(0xAE0E2C) : rt::Color{});
}

/// Also when the first frame of the engine comes before the net's first update.
void GoalNet::Build() {
    // The mesh marks a net as built. The steps below depend on their order: knots need the panels'
    // first indexes, constraints refer to knots, and the threads start from the cloth's positions.
    if (mesh) return;
    BuildPanels();
    BuildCloth();
    for (const WireSide& panel : panels) Wire(panel);
    SewPanels();
    KnitThreads();
}

void GoalNet::BuildPanels() {
    // At least one mesh each way, so that the divisions below have no zero divisor.
    const int across = std::max(gridSize[0], 1), deep = std::max(gridSize[1], 1),
              high = std::max(gridSize[2], 1);
    const auto part = [](float length, int parts) { return length / static_cast<float>(parts); };
    const float half = size.x / 2, wide = part(size.x, across), far = part(size.z, deep),
                tall = part(size.y, high);
    constexpr Vec3 right{1, 0, 0}, down{0, -1, 0}, in{0, 0, 1};
    // The order must match `WireSide::Side`, as HasCrossed and SewPanels pick panels by position.
    // Top starts at the back and runs towards the mouth, so its row 0 lies on the upper edge of
    // Back.
    panels = {{{WireSide::Top, {-half, size.y, size.z}, right, -in, across, deep, wide, far},
               {WireSide::Left, {-half, size.y, 0}, in, down, deep, high, far, tall},
               {WireSide::Right, {half, size.y, 0}, in, down, deep, high, far, tall},
               {WireSide::Back, {-half, size.y, size.z}, right, down, across, high, wide, tall}}};
    int knots = 0;
    for (WireSide& panel : panels) {
        panel.first = knots;
        // A panel has one more knot than meshes each way. The default grid gives 75 + 25 + 25 + 75
        // = 200 knots; knots on shared edges exist once for each panel.
        knots += (panel.col + 1) * (panel.row + 1);
    }
}

void GoalNet::BuildCloth() {
    rt::MeshData cloth;
    for (const WireSide& panel : panels) {
        const bool isSide = panel.side == WireSide::Left || panel.side == WireSide::Right;
        for (int v = 0; v <= panel.row; ++v)
            for (int u = 0; u <= panel.col; ++u) {
                const float x = static_cast<float>(u) * panel.gridWidth,
                            y = static_cast<float>(v) * panel.gridHeight;
                const Vec3 at = panel.corner + panel.alongU * x + panel.alongV * y;
                meshVertices.push_back({panel.side, at, at, at, {}});
                // The acceleration is not cleared between steps, so this single call gives the
                // knot a lasting upward pull of about 0.2 / 20 = 0.01.
                meshVertices.back().AddForce({0, 0.19999999f, 0});
                cloth.positions.push_back(at);
                cloth.uv.push_back({isSide ? size.z - x : x, y});
            }
        // U cross V points out of the goal on Top and Right but into it on Left and Back. Swapping
        // the order for the first two makes all four wind the same way.
        const bool isTurned = panel.side == WireSide::Top || panel.side == WireSide::Right;
        for (int v = 0; v < panel.row; ++v)
            for (int u = 0; u < panel.col; ++u) {
                const uint32_t a = panel.Index(u, v), c = panel.Index(u + 1, v + 1), b = a + 1, d = c - 1;
                if (isTurned)
                    cloth.indexes.insert(cloth.indexes.end(), {a, c, b, a, d, c});
                else
                    cloth.indexes.insert(cloth.indexes.end(), {a, b, c, a, c, d});
            }
    }
    mesh = std::make_shared<rt::Mesh>(std::move(cloth));
}

void GoalNet::Wire(const WireSide& panel) {
    const int col = panel.col, row = panel.row;
    // Each knot is tied to the next in its column and in its row. The last column and the last row
    // lack one of these neighbours and get their threads from the two loops after this one.
    for (int v = 0; v < row; ++v)
        for (int u = 0; u < col; ++u) {
            constraints.emplace_back(panel.Index(u, v), panel.Index(u, v + 1), panel.gridHeight);
            constraints.emplace_back(panel.Index(u, v), panel.Index(u + 1, v), panel.gridWidth);
        }
    for (int v = 0; v < row; ++v)
        constraints.emplace_back(panel.Index(col, v), panel.Index(col, v + 1), panel.gridHeight);
    for (int u = 0; u < col; ++u)
        constraints.emplace_back(panel.Index(u, row), panel.Index(u + 1, row), panel.gridWidth);

    // Held at its upper corners, along the posts, and along the crossbar or the ground.
    pins.insert(pins.end(), {panel.Index(0, 0), panel.Index(col, 0)});
    if (panel.side == WireSide::Left || panel.side == WireSide::Right)
        for (int v = 0; v <= row; ++v) pins.push_back(panel.Index(0, v));
    for (int u = 0; u <= col; ++u) pins.push_back(panel.Index(u, row));
}

void GoalNet::SewPanels() {
    // Edge knots of neighbouring panels start at the same place, and a rest distance of 0 keeps
    // pulling them together.
    const auto& [top, left, right, back] = panels;
    for (int u = 0; u <= top.col; ++u) constraints.emplace_back(top.Index(u, 0), back.Index(u, 0), 0);
    for (int v = 0; v <= top.row; ++v) {
        // Top counts its rows from the back, the sides their columns from the mouth, so one of
        // them runs backwards: with a depth of 4, row 1 of Top meets column 3 of Left.
        constraints.emplace_back(top.Index(0, v), left.Index(left.col - v, 0), 0);
        constraints.emplace_back(top.Index(top.col, v), right.Index(right.col - v, 0), 0);
    }
    for (int v = 0; v <= back.row; ++v) {
        constraints.emplace_back(back.Index(0, v), left.Index(left.col, v), 0);
        constraints.emplace_back(back.Index(back.col, v), right.Index(right.col, v), 0);
    }
}

/// What is seen: every line of knots both ways, and one more between each two.
void GoalNet::KnitThreads() {
    rt::MeshData lines;
    lines.shape = rt::MeshData::Shape::Lines;
    const auto tie = [&](int a, int b) {
        lines.indexes.insert(lines.indexes.end(), {static_cast<uint32_t>(a), static_cast<uint32_t>(b)});
    };
    const auto halfway = [&](int a, int b) {
        halfways.push_back({a, b});
        // The position in `newvertices`, where halfways follow the knots: with 200 knots the first
        // one gets 200 + 1 - 1 = 200.
        return static_cast<int>(meshVertices.size() + halfways.size()) - 1;
    };
    // Ties the knots along each line, then lays a finer thread between this line and the next.
    // Called once by rows and once by columns, with `knot` translating line and place into an
    // index.
    const auto weave = [&](int lastLine, int length, auto knot) {
        for (int line = 0; line <= lastLine; ++line) {
            for (int i = 0; i < length; ++i) tie(knot(line, i), knot(line, i + 1));
            if (line == lastLine) break;
            for (int i = 0; i <= length; ++i) {
                const int added = halfway(knot(line, i), knot(line + 1, i));
                if (i > 0) tie(added - 1, added);
            }
        }
    };
    for (const WireSide& panel : panels) {
        weave(panel.row, panel.col, [&](int v, int u) { return panel.Index(u, v); });
        weave(panel.col, panel.row, [&](int u, int v) { return panel.Index(u, v); });
    }
    newvertices = mesh->Data().positions;
    // Room for the halfways, which have no real position until Show computes them. Later updates
    // write into this vector by index and rely on its size.
    newvertices.resize(meshVertices.size() + halfways.size());
    lines.positions = newvertices;
    threads = std::make_shared<rt::Mesh>(std::move(lines));
    Show();
    if (auto* renderer = Get<rt::MeshRenderer>()) renderer->mesh = threads;
}

void GoalNet::Show() {
    const size_t knots = meshVertices.size();
    // Halfways are recomputed from the knots each time, so callers need to write the knots alone.
    for (size_t i = 0; i < halfways.size(); ++i)
        newvertices[knots + i] = (newvertices[halfways[i][0]] + newvertices[halfways[i][1]]) / 2;
    mesh->SetPositions(std::span(newvertices).first(knots));
    threads->SetPositions(newvertices);
}

bool GoalNet::TakeVertices(const void* vertices, int startIndex, int arraysize, float share) {
    Build();
    const int knots = static_cast<int>(meshVertices.size());
    // Both nets hold three floats a knot, hence six per knot. For 200 knots that means 1200
    // floats, with a start of at most 600, where the second net begins.
    if (arraysize / 6 != knots || startIndex < 0 || startIndex > arraysize - 3 * knots) {
        if (!hasWarned) rt::Log::Warning("goal net: {0} knots arrived, it has {1}", arraysize / 6, knots);
        hasWarned = true;
        return false;
    }
    const Vec3 origin = Place().Position();
    const rt::Quat toOwn = Inverse(Place().Rotation());
    const auto* bytes = static_cast<const std::byte*>(vertices) + startIndex * sizeof(float);
    for (int knot = 0; knot < knots; ++knot) {
        float engine[3];   // its z is up
        // Copied bytewise, because the floats may not be aligned.
        std::memcpy(engine, bytes + knot * sizeof engine, sizeof engine);
        // Swaps the engine's y and z, then goes from world space into the net's own axes.
        const Vec3 there = toOwn * (Vec3{engine[0], engine[2], engine[1]} - origin);
        // A share below 1 blends from what `newvertices` already holds, so the earlier frame must
        // be taken in full first.
        newvertices[knot] = share < 1 ? rt::Lerp(newvertices[knot], there, share) : there;
    }
    return true;
}

void GoalNet::UpdateVertices(const void* vertices, int startIndex, int arraysize) {
    if (TakeVertices(vertices, startIndex, arraysize, 1)) Show();
}

void GoalNet::UpdateVertices(const EngineMessages::FrameDetail& frame, int startIndex,
                             const EngineMessages::FrameDetail* next, float share) {
    const auto take = [&](const EngineMessages::FrameDetail& from, float by) {
        const auto* floats = from.GoalNetVertices();
        return floats && floats->size() > 0 &&
               TakeVertices(floats->Data(), startIndex, static_cast<int>(floats->size()), by);
    };
    if (!take(frame, 1)) return;
    // If the next frame has no usable vertices, the net is shown as the first frame left it.
    if (next) take(*next, share);
    Show();
}

/// A panel gives way only once the ball has passed its plane, from inside or from outside.
bool GoalNet::HasCrossed(int side, Vec3 ball, bool ballIsInGoal) const {
    // In the order of `WireSide::Side`, each value is positive when the ball is beyond that panel.
    // With a width of 7.3, a ball at x = 3.7 gives 0.05 for Right: it has crossed from inside, but
    // not from outside.
    const float outside[] = {ball.y - size.y, -size.x / 2 - ball.x, ball.x - size.x / 2, ball.z - size.z};
    return ballIsInGoal ? outside[side] >= 0 : outside[side] <= 0;
}

void GoalNet::WrapAround(Vec3 ball, bool ballIsInGoal) {
    constexpr float pi = std::numbers::pi_v<float>, tiny = 0.0001f;
    float nearest = std::sqrt(100000.f);
    for (const MeshVertex& knot : meshVertices) nearest = std::min(nearest, Length(knot.position - ball));
    for (MeshVertex& knot : meshVertices) {
        if (!HasCrossed(knot.side, ball, ballIsInGoal)) continue;
        // 1 for the knot nearest to the ball, falling towards 0 with distance. `tiny` avoids 0 / 0
        // when the ball sits exactly on a knot.
        const float nearness = rt::Clamp01((nearest + tiny) / (Length(knot.position - ball) + tiny));
        // An eased curve from 0 to 1. The nearest knot gets 1 and lands on the ball if its panel
        // gives way; one twice as far has a nearness of about 0.5 and is drawn about 0.28 of the
        // way.
        const float pull = 0.5f + 0.5f * std::sin(pi * std::pow(nearness, 1.5f) - pi / 2);
        if (pull > 0) knot.position = Lerp(knot.position, ball, pull);
    }
}

void GoalNet::Simulate(Vec3 ballPosition, Vec3 /*ballVelocity*/, float time, bool ballTouchesNet,
                       bool ballIsInGoal) {
    Build();
    for (MeshVertex& knot : meshVertices) {
        knot.previous = knot.position;   // no swing: the net comes to rest at once
        knot.Integrate(time * time);
    }
    if (ballTouchesNet) WrapAround(ballPosition, ballIsInGoal);
    // One pass in a fixed order. Each constraint sees the positions that earlier ones have
    // changed, so reordering them alters how the net hangs.
    for (const WireConstraint& constraint : constraints) constraint.SatisfyConstraints(meshVertices);
    for (MeshVertex& knot : meshVertices) knot.position.y = std::max(knot.position.y, 0.f);
    // Pins come last, because the steps before may have moved these knots too; here they return
    // exactly to where they were built.
    for (const int pin : pins) meshVertices[pin].position = meshVertices[pin].original;
    std::ranges::transform(meshVertices, newvertices.begin(), &MeshVertex::position);
    Show();
}
