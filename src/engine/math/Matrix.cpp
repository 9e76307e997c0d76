/*
 * Builds, combines and inverts 4 by 4 transforms whose element at (row, column) is m[column * 4 +
 * row]. In a product the right-hand matrix acts first. Compose puts the scaled axes and the
 * position into the columns, and View uses it for the opposite pose. Point and Vector leave out
 * the fourth row, so they fit the results of Compose, View and Orthographic, but not of
 * Perspective.
 */
#include "engine/math/Matrix.h"

#include <cmath>

namespace engine {

// Scale acts first, then rotation, then position. Each of the first three columns is the place
// where a unit axis ends up.
Matrix4 Matrix4::Compose(Vector3 position, Quaternion rotation, Vector3 scale) {
    const Vector3 x = rotation * Vector3::Right * scale.x;
    const Vector3 y = rotation * Vector3::Up * scale.y;
    const Vector3 z = rotation * Vector3::Forward * scale.z;
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

Matrix4 Matrix4::Perspective(float verticalDegrees, float aspect, float near, float far) {
    const float reach = 1 / std::tan(verticalDegrees * DegreesToRadians / 2);
    // The 1 copies z into w, and the later division by w makes distant things small. With near 1
    // and far 3, depth is (2z - 3) / z: -1 at z = 1 and 1 at z = 3.
    return {{reach / aspect, 0, 0, 0, 0, reach, 0, 0, 0, 0, (far + near) / (far - near), 1, 0, 0,
             -2 * far * near / (far - near), 0}};
}

Matrix4 Matrix4::Orthographic(float left, float right, float bottom, float top, float near, float far) {
    // Each range is scaled to a length of 2 and centred: left 0 and right 10 turn x into 0.2x - 1.
    return {{2 / (right - left), 0, 0, 0, 0, 2 / (top - bottom), 0, 0, 0, 0, 2 / (far - near), 0,
             -(right + left) / (right - left), -(top + bottom) / (top - bottom), -(far + near) / (far - near), 1}};
}

Matrix4 Matrix4::View(Vector3 position, Quaternion rotation) {
    const Quaternion back = rotation.Inverse();
    // Undoing a pose means shifting back first and turning back second. Compose shifts last, so
    // the shift itself has to be turned back too.
    return Compose(back * -position, back, Vector3::One);
}

Matrix4 Matrix4::operator*(const Matrix4& o) const {
    Matrix4 result;
    for (int column = 0; column < 4; ++column)
        for (int row = 0; row < 4; ++row)
            result.m[column * 4 + row] = m[row] * o.m[column * 4] + m[4 + row] * o.m[column * 4 + 1] +
                                         m[8 + row] * o.m[column * 4 + 2] + m[12 + row] * o.m[column * 4 + 3];
    return result;
}

Vector4 Matrix4::operator*(const Vector4& v) const {
    auto row = [&](int r) { return m[r] * v.x + m[4 + r] * v.y + m[8 + r] * v.z + m[12 + r] * v.w; };
    return {row(0), row(1), row(2), row(3)};
}

Vector3 Matrix4::Vector(Vector3 v) const {
    return {m[0] * v.x + m[4] * v.y + m[8] * v.z, m[1] * v.x + m[5] * v.y + m[9] * v.z,
            m[2] * v.x + m[6] * v.y + m[10] * v.z};
}

Vector3 Matrix4::Point(Vector3 p) const { return Vector(p) + Translation(); }

// Lengths have no sign, so an axis scaled by -2 reports 2.
Vector3 Matrix4::Scale() const {
    return {Vector(Vector3::Right).Length(), Vector(Vector3::Up).Length(), Vector(Vector3::Forward).Length()};
}

Matrix4 Matrix4::Inverse() const {
    // Uses cofactors of the 2 by 2 blocks.
    const float s0 = m[0] * m[5] - m[1] * m[4], s1 = m[0] * m[6] - m[2] * m[4], s2 = m[0] * m[7] - m[3] * m[4];
    const float s3 = m[1] * m[6] - m[2] * m[5], s4 = m[1] * m[7] - m[3] * m[5], s5 = m[2] * m[7] - m[3] * m[6];
    // The s values come from the first two columns, the c values from the last two.
    const float c5 = m[10] * m[15] - m[11] * m[14], c4 = m[9] * m[15] - m[11] * m[13],
                c3 = m[9] * m[14] - m[10] * m[13];
    const float c2 = m[8] * m[15] - m[11] * m[12], c1 = m[8] * m[14] - m[10] * m[12], c0 = m[8] * m[13] - m[9] * m[12];
    const float determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    // A scale of 0 on one axis ends here, since dividing by its determinant would give infinities
    // or NaN.
    if (determinant == 0 || !std::isfinite(determinant)) return {};
    const float d = 1 / determinant;
    return {{(m[5] * c5 - m[6] * c4 + m[7] * c3) * d, (-m[1] * c5 + m[2] * c4 - m[3] * c3) * d,
             (m[13] * s5 - m[14] * s4 + m[15] * s3) * d, (-m[9] * s5 + m[10] * s4 - m[11] * s3) * d,
             (-m[4] * c5 + m[6] * c2 - m[7] * c1) * d, (m[0] * c5 - m[2] * c2 + m[3] * c1) * d,
             (-m[12] * s5 + m[14] * s2 - m[15] * s1) * d, (m[8] * s5 - m[10] * s2 + m[11] * s1) * d,
             (m[4] * c4 - m[5] * c2 + m[7] * c0) * d, (-m[0] * c4 + m[1] * c2 - m[3] * c0) * d,
             (m[12] * s4 - m[13] * s2 + m[15] * s0) * d, (-m[8] * s4 + m[9] * s2 - m[11] * s0) * d,
             (-m[4] * c3 + m[5] * c1 - m[6] * c0) * d, (m[0] * c3 - m[1] * c1 + m[2] * c0) * d,
             (-m[12] * s3 + m[13] * s1 - m[14] * s0) * d, (m[8] * s3 - m[9] * s1 + m[10] * s0) * d}};
}

}  // namespace engine
