#include "engine/render/ParticlePictures.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Vector.h"

namespace engine {

namespace {

struct Lump {
    float x, y, radius;  // the picture reaches from -1 to 1
};

constexpr Lump lumps[] = {{-0.08f, 0, 0.56f},   {-0.46f, 0.16f, 0.38f},  {0.16f, 0.42f, 0.44f},
                          {0.48f, 0.02f, 0.4f}, {-0.28f, -0.44f, 0.36f}, {0.26f, -0.42f, 0.4f}};

constexpr int pictureSide = 64;  // pixels a side

// Draws a picture with the colour that `colorAt` returns for each point; x and y go from -1 to 1.
template <typename ColorAt> TextureRef DrawPicture(ColorAt colorAt) {
    auto picture = std::make_shared<Texture>(pictureSide, pictureSide);
    for (int row = 0; row < pictureSide; ++row)
        for (int column = 0; column < pictureSide; ++column)
            picture->SetPixel(column, row,
                              colorAt((column + 0.5f) / pictureSide * 2 - 1, (row + 0.5f) / pictureSide * 2 - 1));
    return picture;
}

// Smooths a change from 0 to 1, so that it begins and ends gently.
float Softly(float part) {
    part = std::clamp(part, 0.0f, 1.0f);
    return part * part * (3 - 2 * part);
}

Color PuffAt(float x, float y) {
    const Vector3 light = Vector3(-0.4f, 0.75f, 0.55f).Normalized();
    float cover = 0, weights = 0, shine = 0;
    constexpr float roundness = 9;  // the smaller, the softer the lumps grow together
    for (const Lump& lump : lumps) {
        const float dx = x - lump.x, dy = y - lump.y, distance = std::hypot(dx, dy);
        cover += std::exp(roundness * (lump.radius - distance));
        const float depth = std::sqrt(std::max(0.0f, lump.radius * lump.radius - distance * distance));
        const float weight = std::pow(depth, 4.0f) + 1e-6f;  // the surface nearest to the viewer counts most
        shine += weight * Vector3::Dot(Vector3(dx, dy, depth) / lump.radius, light);
        weights += weight;
    }
    const float grey = std::clamp(0.76f + 0.26f * shine / weights, 0.5f, 1.0f);
    return {grey, grey, grey, Softly(std::log(cover) / roundness / 0.26f)};
}

// A flame: round below, and drawn out to a tip that leans a little.
Color FlameAt(float x, float y) {
    constexpr float middle = -0.4f, radius = 0.55f, tip = 0.98f;
    const float rise = std::clamp((y - middle) / (tip - middle), 0.0f, 1.0f);
    x -= 0.16f * std::sin(rise * 3);
    const float width = radius * std::pow(1 - rise, 0.85f);
    const float inside = y < middle ? radius - std::hypot(x, y - middle) : width - std::abs(x);
    const float heat = Softly(inside / (radius * 0.75f)) * (1 - 0.35f * rise);
    return {1, 0.5f + 0.5f * heat, 0.4f + 0.6f * heat, Softly(inside / 0.2f)};
}

Color GlowAt(float x, float y) {
    const float rest = std::max(0.0f, 1 - std::hypot(x, y));
    return Color::White.WithAlpha(std::min(1.0f, 1.6f * rest * std::sqrt(rest)));
}

MaterialRef MakeMaterial(const char* name, TextureRef picture, bool unlit) {
    auto material = std::make_shared<Material>(name);
    material->transparent = material->twoSided = true;
    material->unlit = unlit;
    material->texture = std::move(picture);
    return material;
}

}  // namespace

MaterialRef PuffMaterial(bool shines) {
    static const MaterialRef lit = MakeMaterial("Puff", DrawPicture(PuffAt), false),
                             shining = MakeMaterial("Blast", lit->texture, true);
    return shines ? shining : lit;
}

MaterialRef FlameMaterial() {
    static const MaterialRef material = MakeMaterial("Flame", DrawPicture(FlameAt), true);
    return material;
}

MaterialRef GlowMaterial() {
    static const MaterialRef material = MakeMaterial("Glow", DrawPicture(GlowAt), true);
    return material;
}

}  // namespace engine
