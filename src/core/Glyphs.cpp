#include "core/Glyphs.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <vector>

#include "engine/math/MathHelpers.h"

namespace game {

namespace {

constexpr int side = 96;  // pixels

// Lines in a square from 0 to 1, y up.
struct Stroke {
    std::vector<Vector2> points;
    float width = 0.09f;
};

// Clockwise from the top, in degrees.
Stroke Arc(Vector2 center, float radius, float from = 0, float to = 360, float width = 0.09f) {
    Stroke arc{{}, width};
    const int steps = std::max(2, int(std::abs(to - from) / 12));
    for (int i = 0; i <= steps; ++i) {
        const float angle = (from + (to - from) * float(i) / float(steps)) * DegreesToRadians;
        arc.points.push_back(center + Vector2(std::sin(angle), std::cos(angle)) * radius);
    }
    return arc;
}

const std::map<std::string, std::vector<Stroke>, std::less<>> glyphs{
    {"fire",
     {Arc({0.5f, 0.5f}, 0.26f),
      {{{0.5f, 0.95f}, {0.5f, 0.68f}}},
      {{{0.5f, 0.05f}, {0.5f, 0.32f}}},
      {{{0.05f, 0.5f}, {0.32f, 0.5f}}},
      {{{0.95f, 0.5f}, {0.68f, 0.5f}}},
      {{{0.5f, 0.5f}, {0.5f, 0.5f}}, 0.14f}}},
    {"grab",
     {Arc({0.5f, 0.42f}, 0.28f, 90, 270, 0.16f),
      {{{0.22f, 0.42f}, {0.22f, 0.72f}}, 0.16f},
      {{{0.78f, 0.42f}, {0.78f, 0.72f}}, 0.16f},
      {{{0.12f, 0.9f}, {0.32f, 0.9f}}},
      {{{0.68f, 0.9f}, {0.88f, 0.9f}}}}},
    {"jump", {{{{0.2f, 0.5f}, {0.5f, 0.82f}, {0.8f, 0.5f}}, 0.11f}, {{{0.5f, 0.8f}, {0.5f, 0.2f}}, 0.11f}}},
    {"crouch",
     {{{{0.2f, 0.56f}, {0.5f, 0.26f}, {0.8f, 0.56f}}, 0.11f}, {{{0.2f, 0.82f}, {0.5f, 0.52f}, {0.8f, 0.82f}}, 0.11f}}},
    {"run",
     {{{{0.2f, 0.78f}, {0.48f, 0.5f}, {0.2f, 0.22f}}, 0.11f}, {{{0.5f, 0.78f}, {0.78f, 0.5f}, {0.5f, 0.22f}}, 0.11f}}},
    {"reload", {Arc({0.5f, 0.5f}, 0.32f, 40, 330, 0.1f), {{{0.14f, 0.86f}, {0.34f, 0.78f}, {0.3f, 0.56f}}, 0.1f}}},
    {"aim",
     {Arc({0.5f, 0.5f}, 0.38f),
      {{{0.5f, 0.5f}, {0.5f, 0.5f}}, 0.16f},
      {{{0.5f, 0.88f}, {0.5f, 0.7f}}},
      {{{0.5f, 0.12f}, {0.5f, 0.3f}}},
      {{{0.12f, 0.5f}, {0.3f, 0.5f}}},
      {{{0.88f, 0.5f}, {0.7f, 0.5f}}}}},
    {"grenade",
     {Arc({0.46f, 0.4f}, 0.2f, 0, 360, 0.2f), {{{0.46f, 0.7f}, {0.46f, 0.8f}, {0.72f, 0.8f}, {0.82f, 0.62f}}}}},
    {"melee",
     {{{{0.84f, 0.86f}, {0.4f, 0.42f}}, 0.13f},
      {{{0.26f, 0.5f}, {0.5f, 0.26f}}, 0.09f},
      {{{0.36f, 0.38f}, {0.16f, 0.18f}}, 0.11f}}},
    {"freeze",
     {{{{0.5f, 0.9f}, {0.5f, 0.1f}}, 0.08f},
      {{{0.15f, 0.7f}, {0.85f, 0.3f}}, 0.08f},
      {{{0.15f, 0.3f}, {0.85f, 0.7f}}, 0.08f},
      {{{0.38f, 0.86f}, {0.5f, 0.74f}, {0.62f, 0.86f}}, 0.06f},
      {{{0.38f, 0.14f}, {0.5f, 0.26f}, {0.62f, 0.14f}}, 0.06f}}},
    {"ring", {Arc({0.5f, 0.5f}, 0.46f, 0, 360, 0.06f)}},
    {"bullet",
     {{{{0.3f, 0.12f}, {0.7f, 0.12f}}, 0.1f},
      {{{0.5f, 0.32f}, {0.5f, 0.5f}}, 0.34f},
      {{{0.5f, 0.6f}, {0.5f, 0.78f}}, 0.24f},
      {{{0.5f, 0.84f}, {0.5f, 0.88f}}, 0.12f}}},
    {"menu",
     {{{{0.5f, 0.84f}, {0.12f, 0.5f}}, 0.1f},
      {{{0.5f, 0.84f}, {0.88f, 0.5f}}, 0.1f},
      {{{0.24f, 0.44f}, {0.24f, 0.16f}, {0.76f, 0.16f}, {0.76f, 0.44f}}, 0.1f}}},
    {"hand",
     {{{{0.42f, 0.92f}, {0.42f, 0.5f}}, 0.15f},
      {{{0.46f, 0.38f}, {0.62f, 0.38f}, {0.62f, 0.26f}, {0.5f, 0.24f}}, 0.3f},
      {{{0.24f, 0.46f}, {0.36f, 0.28f}}, 0.14f}}},
    {"close", {{{{0.22f, 0.78f}, {0.78f, 0.22f}}, 0.12f}, {{{0.22f, 0.22f}, {0.78f, 0.78f}}, 0.12f}}},
    {"erase",
     {{{{0.18f, 0.78f}, {0.82f, 0.78f}}, 0.09f},
      {{{0.4f, 0.9f}, {0.6f, 0.9f}}, 0.09f},
      {{{0.26f, 0.72f}, {0.32f, 0.12f}, {0.68f, 0.12f}, {0.74f, 0.72f}}, 0.09f},
      {{{0.42f, 0.58f}, {0.44f, 0.28f}}, 0.06f},
      {{{0.58f, 0.58f}, {0.56f, 0.28f}}, 0.06f}}},
    {"catalogue",
     {{{{0.28f, 0.72f}, {0.28f, 0.72f}}, 0.3f},
      {{{0.72f, 0.72f}, {0.72f, 0.72f}}, 0.3f},
      {{{0.28f, 0.28f}, {0.28f, 0.28f}}, 0.3f},
      {{{0.72f, 0.2f}, {0.72f, 0.38f}}, 0.09f},
      {{{0.62f, 0.29f}, {0.82f, 0.29f}}, 0.09f}}},
    {"enter",
     {{{{0.5f, 0.86f}, {0.84f, 0.86f}, {0.84f, 0.14f}, {0.5f, 0.14f}}, 0.09f},
      {{{0.1f, 0.5f}, {0.58f, 0.5f}}, 0.1f},
      {{{0.4f, 0.7f}, {0.6f, 0.5f}, {0.4f, 0.3f}}, 0.1f}}},
    {"leave",
     {{{{0.5f, 0.86f}, {0.16f, 0.86f}, {0.16f, 0.14f}, {0.5f, 0.14f}}, 0.09f},
      {{{0.4f, 0.5f}, {0.88f, 0.5f}}, 0.1f},
      {{{0.7f, 0.7f}, {0.9f, 0.5f}, {0.7f, 0.3f}}, 0.1f}}},
    {"camera",
     {{{{0.12f, 0.66f}, {0.62f, 0.66f}, {0.62f, 0.26f}, {0.12f, 0.26f}, {0.12f, 0.66f}}, 0.1f},
      {{{0.64f, 0.46f}, {0.9f, 0.66f}, {0.9f, 0.26f}, {0.64f, 0.46f}}, 0.09f}}},
    {"clock", {Arc({0.5f, 0.5f}, 0.38f), {{{0.5f, 0.74f}, {0.5f, 0.5f}, {0.68f, 0.42f}}, 0.09f}}},
    {"heart",
     {{{{0.3f, 0.62f}, {0.5f, 0.4f}, {0.7f, 0.62f}}, 0.3f},
      {{{0.34f, 0.5f}, {0.5f, 0.3f}, {0.66f, 0.5f}}, 0.2f},
      {{{0.5f, 0.22f}, {0.5f, 0.22f}}, 0.1f}}},
    {"jetpack",
     {{{{0.34f, 0.74f}, {0.34f, 0.46f}}, 0.24f},
      {{{0.66f, 0.74f}, {0.66f, 0.46f}}, 0.24f},
      {{{0.34f, 0.26f}, {0.34f, 0.1f}}, 0.09f},
      {{{0.66f, 0.26f}, {0.66f, 0.1f}}, 0.09f}}},
    {"eye",
     {{{{0.08f, 0.5f},
        {0.3f, 0.72f},
        {0.5f, 0.78f},
        {0.7f, 0.72f},
        {0.92f, 0.5f},
        {0.7f, 0.28f},
        {0.5f, 0.22f},
        {0.3f, 0.28f},
        {0.08f, 0.5f}},
       0.08f},
      {{{0.5f, 0.5f}, {0.5f, 0.5f}}, 0.26f}}},
    {"play",
     {{{{0.34f, 0.76f}, {0.34f, 0.24f}, {0.76f, 0.5f}, {0.34f, 0.76f}}, 0.16f},
      {{{0.42f, 0.5f}, {0.54f, 0.5f}}, 0.3f}}},
    {"back", {{{{0.6f, 0.84f}, {0.28f, 0.5f}, {0.6f, 0.16f}}, 0.14f}}},
    {"settings",
     {{{{0.22f, 0.12f}, {0.22f, 0.88f}}, 0.08f},
      {{{0.5f, 0.12f}, {0.5f, 0.88f}}, 0.08f},
      {{{0.78f, 0.12f}, {0.78f, 0.88f}}, 0.08f},
      {{{0.22f, 0.64f}, {0.22f, 0.64f}}, 0.24f},
      {{{0.5f, 0.32f}, {0.5f, 0.32f}}, 0.24f},
      {{{0.78f, 0.7f}, {0.78f, 0.7f}}, 0.24f}}},
    {"gift",
     {{{{0.22f, 0.48f}, {0.22f, 0.12f}, {0.78f, 0.12f}, {0.78f, 0.48f}}, 0.1f},
      {{{0.14f, 0.56f}, {0.86f, 0.56f}}, 0.14f},
      {{{0.5f, 0.56f}, {0.5f, 0.12f}}, 0.1f},
      Arc({0.36f, 0.76f}, 0.12f),
      Arc({0.64f, 0.76f}, 0.12f)}},
    {"friends",
     {{{{0.32f, 0.7f}, {0.32f, 0.7f}}, 0.28f},
      {{{0.7f, 0.66f}, {0.7f, 0.66f}}, 0.24f},
      {{{0.2f, 0.26f}, {0.44f, 0.26f}}, 0.26f},
      {{{0.68f, 0.25f}, {0.78f, 0.25f}}, 0.22f}}},
    {"sound",
     {{{{0.16f, 0.5f}, {0.28f, 0.5f}}, 0.24f},
      {{{0.3f, 0.5f}, {0.46f, 0.74f}, {0.46f, 0.26f}, {0.3f, 0.5f}}, 0.12f},
      Arc({0.46f, 0.5f}, 0.22f, 45, 135, 0.08f),
      Arc({0.46f, 0.5f}, 0.4f, 45, 135, 0.08f)}},
    {"vibration",
     {{{{0.36f, 0.84f}, {0.64f, 0.84f}, {0.64f, 0.16f}, {0.36f, 0.16f}, {0.36f, 0.84f}}, 0.09f},
      {{{0.2f, 0.68f}, {0.2f, 0.32f}}, 0.08f},
      {{{0.8f, 0.68f}, {0.8f, 0.32f}}, 0.08f},
      {{{0.06f, 0.58f}, {0.06f, 0.42f}}, 0.08f},
      {{{0.94f, 0.58f}, {0.94f, 0.42f}}, 0.08f}}},
    {"drop",
     {{{{0.5f, 0.88f}, {0.3f, 0.48f}}, 0.1f},
      {{{0.5f, 0.88f}, {0.7f, 0.48f}}, 0.1f},
      {{{0.5f, 0.66f}, {0.5f, 0.4f}}, 0.2f},
      {{{0.5f, 0.36f}, {0.5f, 0.36f}}, 0.5f}}},
    {"download",
     {{{{0.5f, 0.88f}, {0.5f, 0.36f}}, 0.12f},
      {{{0.26f, 0.56f}, {0.5f, 0.32f}, {0.74f, 0.56f}}, 0.12f},
      {{{0.2f, 0.12f}, {0.8f, 0.12f}}, 0.12f}}},
    {"moon",
     {Arc({0.58f, 0.5f}, 0.3f, 160, 380, 0.1f),
      Arc({0.6f, 0.5f}, 0.36f, 190, 350, 0.12f),
      {{{0.7f, 0.56f}, {0.7f, 0.56f}}, 0.14f}}},
    {"cloud",
     {{{{0.26f, 0.36f}, {0.74f, 0.36f}}, 0.28f},
      {{{0.44f, 0.56f}, {0.44f, 0.56f}}, 0.34f},
      {{{0.64f, 0.5f}, {0.64f, 0.5f}}, 0.26f}}},
    {"warning", {{{{0.5f, 0.86f}, {0.5f, 0.42f}}, 0.18f}, {{{0.5f, 0.16f}, {0.5f, 0.16f}}, 0.2f}}},
    {"lock",
     {{{{0.3f, 0.3f}, {0.7f, 0.3f}}, 0.36f},
      Arc({0.5f, 0.58f}, 0.2f, -90, 90, 0.11f),
      {{{0.3f, 0.58f}, {0.3f, 0.46f}}, 0.11f},
      {{{0.7f, 0.58f}, {0.7f, 0.46f}}, 0.11f}}},
};

float Distance(Vector2 point, Vector2 from, Vector2 to) {
    const Vector2 way = to - from;
    const float length = Vector2::Dot(way, way);
    const float along = length > 0 ? std::clamp(Vector2::Dot(point - from, way) / length, 0.0f, 1.0f) : 0;
    return Vector2::Distance(point, from + way * along);
}

SpriteRef Draw(const std::vector<Stroke>& strokes) {
    auto picture = std::make_shared<Texture>(side, side, Color(1, 1, 1, 0));
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            const Vector2 point{(float(x) + 0.5f) / side, (float(y) + 0.5f) / side};
            float outside = 1;  // the distance to the nearest stroke
            for (const Stroke& stroke : strokes)
                for (size_t i = 1; i < stroke.points.size(); ++i)
                    outside =
                        std::min(outside, Distance(point, stroke.points[i - 1], stroke.points[i]) - stroke.width / 2);
            picture->SetPixel(x, y, {1, 1, 1, std::clamp(0.5f - outside * side, 0.0f, 1.0f)});
        }
    }
    return MakeSprite(picture);
}

}  // namespace

SpriteRef Glyph(std::string_view name) {
    static std::map<std::string, SpriteRef, std::less<>> drawn;
    if (const auto found = drawn.find(name); found != drawn.end()) return found->second;
    const auto strokes = glyphs.find(name);
    return drawn[std::string(name)] = Draw(strokes == glyphs.end() ? std::vector<Stroke>() : strokes->second);
}

}  // namespace game
