#pragma once

#include <cstdint>
#include <span>

#include "runtime/math/Shapes.h"
#include "runtime/scene/Object.h"

namespace rt {

class Collider;

struct RayHit {
    Collider* collider = nullptr;
    Vec3 point;
    Vec3 normal;
    float distance = 0;

    Object& Target() const;   // tell things apart by its name and layer
};

/// The solid world: what rays and bodies meet. Colliders and bodies enter it while they are enabled.
///
/// Steps come by themselves every `Clock::FixedDeltaTime` of game time, or by hand: the shooting practice
/// makes its own and puts both settings back when it leaves. Queries see every pose set before them, also in
/// the same step. Main thread.
class Physics {
public:
    static constexpr uint32_t AllLayers = ~0u;
    static constexpr uint32_t Layer(int layer) { return 1u << layer; }

    /// Fills `hits` with the nearest ones, nearest first, one for each collider, and returns how many there
    /// are. Allocates nothing.
    static int RayCast(const Ray& ray, float longest, std::span<RayHit> hits, uint32_t layers = AllLayers);
    /// Colliders that touch the box, triggers too, in the order of their creation.
    static int OverlapBox(Vec3 center, Vec3 halfSize, Quat rotation, std::span<Collider*> found,
                          uint32_t layers = AllLayers);

    static bool IsAutomatic();
    static void SetAutomatic(bool automatic);
    static void Step(float seconds);
};

}   // namespace rt
