/*
 * Builds a mesh of loose triangles from a player's current pose and moves them along his path.
 * SetupFromMesh comes first, as it bakes the pose, places the object and gives each triangle its
 * own timing; SetPath then makes the path relative to that place. Transition works out the corners
 * from the untouched `_fromVertices`, so errors do not add up from call to call.
 */
#include "game/match/replay/ReplayPlayerEffect.h"

#include <algorithm>

#include "runtime/core/Random.h"

void ReplayPlayerEffect::SetupFromMesh(const rt::Object& player, Timing timing) {
    const rt::Vec3 origin = player.Place().Position();
    Place().SetPosition(origin);
    rt::Random chance(Owner().Id());   // only look: the game's own chance stays as it is
    auto& shown = Owner().GetOrAdd<rt::MeshRenderer>();
    rt::MeshData ghost;
    std::vector<std::vector<uint32_t>> indexes;   // for each material

    for (const rt::SkinnedMeshRenderer* part : player.AllBelow<rt::SkinnedMeshRenderer>()) {
        if (!part->IsEnabled() || !part->mesh || part->materials.empty() || !part->materials[0]) continue;
        if (part->materials[0]->name.find("plane_shadow") != std::string::npos) continue;
        // Place of the material in the ghost's list. `indexes` runs parallel to that list, so a
        // place equal to its size means a new material.
        const size_t material =
            std::ranges::find(shown.materials, part->materials[0]) - shown.materials.begin();
        if (material == indexes.size()) {
            shown.materials.push_back(part->materials[0]);
            indexes.emplace_back();
        }
        const rt::MeshData posed = part->Bake();
        const rt::Matrix& toWorld = part->Place().LocalToWorld();
        std::vector<bool> isUsed(posed.positions.size());   // no two triangles share a corner
        for (size_t place = 0; place + 2 < posed.indexes.size(); place += 3) {
            const auto corners = std::span(posed.indexes).subspan(place, 3);
            // Drops a triangle that shares a corner with one already taken, which also thins out
            // the mesh. Of the two triangles 0 1 2 and 0 2 3 the second is left out.
            if (std::ranges::any_of(corners, [&](uint32_t corner) { return bool(isUsed[corner]); })) continue;
            const auto first = static_cast<uint32_t>(ghost.positions.size());
            for (const uint32_t corner : corners) {
                isUsed[corner] = true;
                // Relative to the origin, because the object itself has been moved there.
                ghost.positions.push_back(rt::TransformPoint(toWorld, posed.positions[corner]) - origin);
                ghost.normals.push_back(posed.normals.empty()
                                            ? rt::Vec3{0, 1, 0}
                                            : rt::TransformDirection(toWorld, posed.normals[corner]));
                ghost.uv.push_back(posed.uv.empty() ? rt::Vec2{} : posed.uv[corner]);
            }
            // Both windings, so a triangle that has come loose is seen from either side.
            indexes[material].insert(indexes[material].end(),
                                     {first, first + 1, first + 2, first, first + 2, first + 1});
            const float waiting = chance.Float(0, timing.maxWaitingDuration);
            // Waiting and moving together stay within 1, so each triangle arrives by the end.
            // Waiting 0.1 with a factor of 0.95 moves for at most 0.855 and is there at 0.955.
            _triangleDataArray.push_back(
                {waiting, std::min(chance.Float(0.9f, 1) * (1 - waiting), timing.maxMovingDuration), first});
        }
    }
    for (const std::vector<uint32_t>& part : indexes) {
        // One part for each material, as start and length in the common index list, in the order
        // of the materials.
        ghost.parts.push_back({uint32_t(ghost.indexes.size()), uint32_t(part.size())});
        ghost.indexes.insert(ghost.indexes.end(), part.begin(), part.end());
    }
    // Copied before the mesh data is moved away below.
    _fromVertices = _currentVertices = ghost.positions;
    shown.mesh = std::make_shared<rt::Mesh>(std::move(ghost));
}

void ReplayPlayerEffect::SetPath(std::vector<rt::Vec3> inWorld) {
    _frames = std::move(inWorld);
    // The points become offsets from where he stands, so this needs the position that
    // SetupFromMesh has set.
    for (rt::Vec3& point : _frames) point -= Place().Position();
}

void ReplayPlayerEffect::Transition(float percent) {
    if (_frames.empty() || _triangleDataArray.empty()) return;
    for (const TriangleData& triangle : _triangleDataArray) {
        // A waiting triangle keeps the corners of the call before, so the percentage is expected
        // to rise.
        if (percent < triangle.waitingDuration) continue;
        const float moved = std::min((percent - triangle.waitingDuration) / triangle.movingDuration, 1.f);
        // Takes whole path points without blending: of 101 points, a share of 0.5 gives point 50.
        const rt::Vec3 way = _frames[static_cast<size_t>(moved * float(_frames.size() - 1))];
        for (uint32_t corner = triangle.first; corner < triangle.first + 3; ++corner)
            _currentVertices[corner] = _fromVertices[corner] + way;
    }
    Get<rt::MeshRenderer>()->mesh->SetPositions(_currentVertices, false);
}
