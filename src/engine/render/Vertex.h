#pragma once

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstdint>

#include "engine/math/ByteColor.h"
#include "engine/math/Vector.h"

namespace engine {

// Rounds to the nearest whole number. Towns have millions of vertices, and std::lround takes much longer.
inline int Nearest(float value) { return int(value + std::copysign(0.5f, value)); }

inline uint32_t PackNormal(Vector3 direction) {  // 10 bits an axis
    auto bits = [](float part) { return uint32_t(Nearest(std::clamp(part, -1.0f, 1.0f) * 511)) & 1023; };
    return bits(direction.x) | bits(direction.y) << 10 | bits(direction.z) << 20;
}

inline Vector3 UnpackNormal(uint32_t bits) {
    auto part = [&](int shift) { return float(int32_t(bits << (22 - shift)) >> 22) / 511; };
    return {part(0), part(10), part(20)};
}

// Attributes that have one value for each thing that is drawn, laid out as SceneDrawer::Instance. They come from a
// buffer of their own, which is bound to `buffer` for each call.
struct InstanceAttributes {
    static constexpr GLuint buffer = 6;

    static void Describe() {
        for (GLuint i = 6; i < 15; ++i) {
            glEnableVertexAttribArray(i);
            glVertexAttribBinding(i, buffer);
        }
        for (GLuint i = 6; i < 13; ++i) glVertexAttribFormat(i, 4, GL_FLOAT, GL_FALSE, (i - 6) * 16);
        glVertexAttribIFormat(13, 2, GL_UNSIGNED_INT, 112);
        glVertexAttribFormat(14, 2, GL_FLOAT, GL_FALSE, 120);
        glVertexBindingDivisor(buffer, 1);
    }
};

// A vertex as the graphics processor reads it.
struct PackedVertex {
    Vector3 position;
    uint32_t normal;
    ByteColor color;
    Vector2 uv;

    PackedVertex() = default;
    PackedVertex(Vector3 position, Vector3 direction, Vector2 uv, ByteColor color)
        : position(position), normal(PackNormal(direction)), color(color), uv(uv) {}

    // Tells the bound vertex array how the bound buffer is laid out.
    static void Describe() {
        constexpr GLsizei size = sizeof(PackedVertex);
        auto at = [](size_t offset) { return reinterpret_cast<void*>(offset); };
        for (GLuint i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
        glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, size, at(0));
        glVertexAttribPointer(1, 4, GL_INT_2_10_10_10_REV, GL_TRUE, size, at(12));
        glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, size, at(16));
        glVertexAttribPointer(3, 2, GL_FLOAT, GL_FALSE, size, at(20));
    }
};

// A smaller vertex for meshes that are not too wide: lengths are counted in steps. The colours lie in a list of their
// own.
struct SmallVertex {
    int16_t position[4];  // the fourth value only fills up to a multiple of four bytes
    uint32_t normal;
    int16_t uv[2];

    // Metres from the mesh's origin up to which positions are at most half a millimetre off.
    static constexpr float reach = 32;
    // Returns the length of a step. It is a power of two, so that positions of round measures, where meshes meet, stay
    // exact.
    static float StepFor(float farthest) { return std::exp2(std::ceil(std::log2(std::max(farthest, 0.01f) / 32767))); }
    static int16_t Steps(float length, float step) { return int16_t(Nearest(length / step)); }

    static void Describe() {
        constexpr GLsizei size = sizeof(SmallVertex);
        auto at = [](size_t offset) { return reinterpret_cast<void*>(offset); };
        for (GLuint i : {0, 1, 3}) glEnableVertexAttribArray(i);
        glVertexAttribPointer(0, 3, GL_SHORT, GL_FALSE, size, at(0));
        glVertexAttribPointer(1, 4, GL_INT_2_10_10_10_REV, GL_TRUE, size, at(8));
        glVertexAttribPointer(3, 2, GL_SHORT, GL_FALSE, size, at(12));
    }
    static void DescribeColors() {
        glEnableVertexAttribArray(2);
        glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(ByteColor), nullptr);
    }
};

}  // namespace engine
