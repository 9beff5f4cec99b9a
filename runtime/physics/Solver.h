/*
 * Copies vectors and rotations to and from Bullet component by component, with axes and order
 * unchanged; the casts serve Bullet builds with double scalars.
 */
#pragma once

#include <btBulletDynamicsCommon.h>

#include "runtime/math/Quat.h"

namespace rt {

inline btVector3 ToSolver(Vec3 v) {
    return {v.x, v.y, v.z};
}
inline btQuaternion ToSolver(Quat q) {
    return {q.x, q.y, q.z, q.w};
}
inline Vec3 FromSolver(const btVector3& v) {
    return {float(v.x()), float(v.y()), float(v.z())};
}
inline Quat FromSolver(const btQuaternion& q) {
    return {float(q.x()), float(q.y()), float(q.z()), float(q.w())};
}

}   // namespace rt
