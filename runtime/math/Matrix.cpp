/*
 * Builds and combines 4 x 4 matrices for column vectors: a point stands on the right, and the last
 * column holds the translation. Place puts a form in the world, the two projections map a view to
 * clip space with depth from -1 to 1, and Inverse undoes a matrix.
 */
#include "runtime/math/Matrix.h"

namespace rt {

// Scales first, then rotates, then moves. Each of the first three columns is a turned axis times
// its scale. The rotation must have length 1, or the terms would add a scale of their own.
Matrix Matrix::Place(Vec3 position, Quat q, Vec3 scale) {
    const float xx = q.x * q.x * 2, yy = q.y * q.y * 2, zz = q.z * q.z * 2;
    const float xy = q.x * q.y * 2, xz = q.x * q.z * 2, yz = q.y * q.z * 2;
    const float wx = q.w * q.x * 2, wy = q.w * q.y * 2, wz = q.w * q.z * 2;
    return {{{(1 - yy - zz) * scale.x, (xy + wz) * scale.x, (xz - wy) * scale.x, 0},
             {(xy - wz) * scale.y, (1 - xx - zz) * scale.y, (yz + wx) * scale.y, 0},
             {(xz + wy) * scale.z, (yz - wx) * scale.z, (1 - xx - yy) * scale.z, 0},
             {position.x, position.y, position.z, 1}}};
}

// Opposite borders must differ, or it divides by 0. Near lands on -1 and far on 1.
Matrix Matrix::Orthographic(float left, float right, float bottom, float top, float near, float far) {
    return {{{2 / (right - left), 0, 0, 0},
             {0, 2 / (top - bottom), 0, 0},
             {0, 0, 2 / (far - near), 0},
             {-(right + left) / (right - left), -(top + bottom) / (top - bottom),
              -(far + near) / (far - near), 1}}};
}

Matrix Matrix::Perspective(float fieldOfView, float aspect, float near, float far) {
    // Dividing by 360 halves the angle and turns it into radians at once: 90 degrees give tan 45 =
    // 1, so y is 1.
    const float y = 1 / std::tan(fieldOfView * 3.14159265358979f / 360);
    // The 1 in the third column copies z into w for the later division. At z = near the depth is
    // -near / near = -1, at far it is 1.
    return {{{y / aspect, 0, 0, 0},
             {0, y, 0, 0},
             {0, 0, (far + near) / (far - near), 1},
             {0, 0, -2 * far * near / (far - near), 0}}};
}

Vec4 operator*(const Matrix& m, Vec4 v) {
    const Vec4* c = m.columns;
    return {c[0].x * v.x + c[1].x * v.y + c[2].x * v.z + c[3].x * v.w,
            c[0].y * v.x + c[1].y * v.y + c[2].y * v.z + c[3].y * v.w,
            c[0].z * v.x + c[1].z * v.y + c[2].z * v.z + c[3].z * v.w,
            c[0].w * v.x + c[1].w * v.y + c[2].w * v.z + c[3].w * v.w};
}

// The product applies b first, then a, since each column of b is sent through a.
Matrix operator*(const Matrix& a, const Matrix& b) {
    return {{a * b.columns[0], a * b.columns[1], a * b.columns[2], a * b.columns[3]}};
}

Vec3 TransformPoint(const Matrix& m, Vec3 p) {
    const Vec4 v = m * Vec4{p.x, p.y, p.z, 1};
    return {v.x, v.y, v.z};
}

Vec3 TransformDirection(const Matrix& m, Vec3 d) {
    const Vec4 v = m * Vec4{d.x, d.y, d.z, 0};
    return {v.x, v.y, v.z};
}

Matrix Inverse(const Matrix& matrix) {
    // By the 2 x 2 minors of its upper and lower half.
    const auto m = [&](int column, int row) { return (&matrix.columns[column].x)[row]; };
    const float s0 = m(0, 0) * m(1, 1) - m(0, 1) * m(1, 0), s1 = m(0, 0) * m(1, 2) - m(0, 2) * m(1, 0);
    const float s2 = m(0, 0) * m(1, 3) - m(0, 3) * m(1, 0), s3 = m(0, 1) * m(1, 2) - m(0, 2) * m(1, 1);
    const float s4 = m(0, 1) * m(1, 3) - m(0, 3) * m(1, 1), s5 = m(0, 2) * m(1, 3) - m(0, 3) * m(1, 2);
    const float c5 = m(2, 2) * m(3, 3) - m(2, 3) * m(3, 2), c4 = m(2, 1) * m(3, 3) - m(2, 3) * m(3, 1);
    const float c3 = m(2, 1) * m(3, 2) - m(2, 2) * m(3, 1), c2 = m(2, 0) * m(3, 3) - m(2, 3) * m(3, 0);
    const float c1 = m(2, 0) * m(3, 2) - m(2, 2) * m(3, 0), c0 = m(2, 0) * m(3, 1) - m(2, 1) * m(3, 0);
    // The s minors come from the first two columns, the c minors from the last two. A scale of 2
    // on three axes gives s0 = 4 and c5 = 2, so 8.
    const float determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    // With no inverse to be had, this sends every point to the origin instead of dividing by 0.
    if (determinant == 0) return Matrix{{{0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 1}}};   // size 0
    const float d = 1 / determinant;
    return {
        {{(m(1, 1) * c5 - m(1, 2) * c4 + m(1, 3) * c3) * d, (-m(0, 1) * c5 + m(0, 2) * c4 - m(0, 3) * c3) * d,
          (m(3, 1) * s5 - m(3, 2) * s4 + m(3, 3) * s3) * d,
          (-m(2, 1) * s5 + m(2, 2) * s4 - m(2, 3) * s3) * d},
         {(-m(1, 0) * c5 + m(1, 2) * c2 - m(1, 3) * c1) * d, (m(0, 0) * c5 - m(0, 2) * c2 + m(0, 3) * c1) * d,
          (-m(3, 0) * s5 + m(3, 2) * s2 - m(3, 3) * s1) * d,
          (m(2, 0) * s5 - m(2, 2) * s2 + m(2, 3) * s1) * d},
         {(m(1, 0) * c4 - m(1, 1) * c2 + m(1, 3) * c0) * d, (-m(0, 0) * c4 + m(0, 1) * c2 - m(0, 3) * c0) * d,
          (m(3, 0) * s4 - m(3, 1) * s2 + m(3, 3) * s0) * d,
          (-m(2, 0) * s4 + m(2, 1) * s2 - m(2, 3) * s0) * d},
         {(-m(1, 0) * c3 + m(1, 1) * c1 - m(1, 2) * c0) * d, (m(0, 0) * c3 - m(0, 1) * c1 + m(0, 2) * c0) * d,
          (-m(3, 0) * s3 + m(3, 1) * s1 - m(3, 2) * s0) * d,
          (m(2, 0) * s3 - m(2, 1) * s1 + m(2, 2) * s0) * d}}};
}

}   // namespace rt
