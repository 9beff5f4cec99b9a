#pragma once

#include "runtime/math/Quat.h"

namespace rt {

/// Four columns, as shaders take them.
struct alignas(16) Matrix {
    Vec4 columns[4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

    const float* Data() const { return &columns[0].x; }
    static Matrix Place(Vec3 position, Quat rotation, Vec3 scale);
    static Matrix Orthographic(float left, float right, float bottom, float top, float near, float far);
    /// Left-handed: +z is into the picture. `fieldOfView` is vertical, in degrees.
    static Matrix Perspective(float fieldOfView, float aspect, float near, float far);
};

Matrix operator*(const Matrix& a, const Matrix& b);
Vec4 operator*(const Matrix& m, Vec4 v);
Vec3 TransformPoint(const Matrix& m, Vec3 point);           // without the division by w
Vec3 TransformDirection(const Matrix& m, Vec3 direction);   // rotation and scale only
Matrix Inverse(const Matrix& m);

}   // namespace rt
