/*
 * Computes world matrices on demand and hands out transforms from blocks of memory. A setter only
 * marks its own local matrix stale and raises a counter shared by all transforms; the next read of
 * a world matrix goes up the parents and rebuilds what is out of date on that path. Version
 * numbers tell a child whether its matrix was built from the parent's present one. Even const
 * reads write these caches and nothing is locked, so threads must not use them at the same time.
 */
#include "runtime/scene/Transform.h"

#include <memory>
#include <vector>

#include "runtime/core/Error.h"
#include "runtime/scene/TransformPool.h"

namespace rt {

namespace {

/// Grows with every move of any transform; who was checked since the last one is still valid.
uint64_t moves = 1;

// Four floats at once.
using Four = float __attribute__((vector_size(16)));

/// a * b for matrices whose last row is (0, 0, 0, 1).
void Multiply(const Matrix& a, const Matrix& b, Matrix& result) {
    const auto* left = reinterpret_cast<const Four*>(a.columns);
    auto* out = reinterpret_cast<Four*>(result.columns);
    const Four x = left[0], y = left[1], z = left[2], w = left[3];
    // The last row makes from.w 0 in the first three columns and 1 in the fourth, so `w` is added
    // only there.
    for (int column = 0; column < 3; ++column) {
        const Vec4& from = b.columns[column];
        out[column] = x * from.x + y * from.y + z * from.z;
    }
    const Vec4& from = b.columns[3];
    out[3] = x * from.x + y * from.y + z * from.z + w;
}

}   // namespace

void Transform::Changed() {
    localStale = true;
    ++moves;
}

void Transform::SetLocalPosition(Vec3 value) {
    position = value;
    Changed();
}
void Transform::SetLocalRotation(Quat value) {
    rotation = Normalized(value);
    Changed();
}
void Transform::SetLocalScale(Vec3 value) {
    scale = value;
    Changed();
}

void Transform::Refresh() const {
    if (checked == moves) return;
    // The parent goes first, since its matrix and version are used below.
    if (parent) parent->Refresh();
    bool changed = localStale;
    if (localStale) {
        local = Matrix::Place(position, rotation, scale);
        localStale = false;
    }
    if (parent) {
        // If the parent went from version 3 to 4, a child that noted 3 multiplies again and raises
        // its own version, which its children notice in the same way.
        changed |= parentVersion != parent->version;
        if (changed) Multiply(parent->world, local, world);
        parentVersion = parent->version;
    } else {
        changed |= parentVersion != 0;
        if (changed) world = local;
        parentVersion = 0;
    }
    version += changed;
    checked = moves;
}

const Matrix& Transform::LocalToWorld() const {
    Refresh();
    return world;
}

uint32_t Transform::Version() const {
    Refresh();
    return version;
}

Vec3 Transform::Position() const {
    Refresh();
    return {world.columns[3].x, world.columns[3].y, world.columns[3].z};
}

Quat Transform::Rotation() const {
    // Multiplies the local rotations up the chain instead of taking the turn out of the world
    // matrix, where scale is mixed in.
    Quat result = rotation;
    for (const Transform* above = parent; above; above = above->parent) result = above->rotation * result;
    return result;
}

Vec3 Transform::LossyScale() const {
    const Quat back = Inverse(Rotation());
    const auto& c = LocalToWorld().columns;
    // Each world axis is turned back and its own component taken. An x axis turned to y with scale
    // 2 is the column (0, 2, 0); turned back it is (2, 0, 0), which gives 2. A mirrored axis keeps
    // its minus sign, which a length would lose.
    return {(back * Vec3{c[0].x, c[0].y, c[0].z}).x, (back * Vec3{c[1].x, c[1].y, c[1].z}).y,
            (back * Vec3{c[2].x, c[2].y, c[2].z}).z};
}

void Transform::SetPosition(Vec3 target) {
    SetLocalPosition(parent ? parent->InverseTransformPoint(target) : target);
}

void Transform::SetRotation(Quat target) {
    SetLocalRotation(parent ? Inverse(parent->Rotation()) * target : target);
}

void Transform::SetPositionAndRotation(Vec3 place, Quat turn) {
    SetPosition(place);
    SetRotation(turn);
}

void Transform::LookAt(Vec3 target, Vec3 up) {
    const Vec3 way = target - Position();
    // A target at the own position gives no direction, so the rotation then stays.
    if (Dot(way, way) > 0) SetRotation(Quat::LookRotation(way, up));
}

// --- Pool. It holds memory only, so it outlives games.

namespace {

constexpr size_t blockSize = 256;

std::vector<std::unique_ptr<Transform[]>>& Blocks() {
    static auto& blocks = *new std::vector<std::unique_ptr<Transform[]>>;   // templates may end after statics
    return blocks;
}
std::vector<Transform*>& FreeOnes() {
    static auto& free = *new std::vector<Transform*>;
    return free;
}

}   // namespace

Transform& TransformPool::Take(Object& owner) {
    auto& free = FreeOnes();
    if (free.empty()) {
        Transform* block = Blocks().emplace_back(new Transform[blockSize]).get();
        // Pushed from last to first, so that pop_back hands out the block from place 0 upwards.
        for (size_t place = blockSize; place-- > 0;) free.push_back(&block[place]);
    }
    Transform& taken = *free.back();
    free.pop_back();
    taken.owner = &owner;
    return taken;
}

void TransformPool::GiveBack(Transform& transform) {
    // Back to the starting state, since Take sets nothing but the owner.
    transform = Transform();
    FreeOnes().push_back(&transform);
}

void TransformPool::SetParent(Transform& transform, Transform* parent) {
    transform.parent = parent;
    transform.parentVersion = 0;   // a version of 0 does not exist
    transform.localStale = true;   // also without a parent the world matrix must follow
    ++moves;
}

}   // namespace rt
