#include "engine/render/Clouds.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "engine/math/Vector.h"

namespace engine {

namespace {

struct Ball {
    float x, y, radius;
};

// Returns the balls that make up one cloud: large ones in the middle, on a flat base.
std::vector<Ball> Heap(float x, float y, float width, std::minstd_rand& random) {
    auto between = [&](float low, float high) { return std::uniform_real_distribution<float>(low, high)(random); };
    std::vector<Ball> balls;
    const int count = 5 + int(between(0, 4));
    for (int i = 0; i < count; ++i) {
        const float along = (i + 0.5f) / count * 2 - 1, height = 1 - along * along * 0.75f;
        const float radius = width * (0.11f + 0.13f * height) * between(0.8f, 1.15f);
        balls.push_back({x + along * width * 0.42f, y + radius * 0.55f, radius});
        if (height > 0.6f) balls.push_back({x + along * width * 0.3f, y + radius * between(1.1f, 1.6f), radius * 0.8f});
    }
    return balls;
}

}  // namespace

std::vector<uint8_t> MakeClouds(int width, int height) {
    std::vector<uint8_t> pixels(size_t(width) * height * 4);
    std::minstd_rand random(5);
    auto between = [&](float low, float high) { return std::uniform_real_distribution<float>(low, high)(random); };
    const Vector3 light = Vector3(-0.35f, 0.8f, 0.5f).Normalized();
    const int heaps = 28;
    for (int i = 0; i < heaps; ++i) {
        // Clouds higher in the sky are nearer, so larger. Each has a place of its own, so that none cuts a piece out of
        // another.
        const int row = i % 4 == 1 ? 1 : i % 4 == 3 ? 2 : 0;
        const float size = height * (0.26f + 0.12f * row) * between(0.8f, 1.2f);
        const float x = (i + between(0.2f, 0.8f)) * width / heaps, y = height * (0.06f + 0.27f * row) + between(0, 12);
        const float rank = std::fmod(i * 0.618f, 1.0f);
        const auto balls = Heap(x, y, size, random);
        for (int py = std::max(0, int(y - size * 0.1f)); py < std::min(height, int(y + size * 0.7f)); ++py) {
            for (int at = int(x - size * 0.8f); at < int(x + size * 0.8f); ++at) {
                // The nearest surface of the balls, rounded where they meet.
                float cover = 0, weights = 0;
                Vector3 normal;
                for (const Ball& ball : balls) {
                    const float dx = at - ball.x, dy = py - ball.y, distance = std::sqrt(dx * dx + dy * dy);
                    cover = std::max(cover, std::clamp((ball.radius - distance) / 5, 0.0f, 1.0f));
                    if (distance >= ball.radius) continue;
                    const float depth = std::sqrt(ball.radius * ball.radius - distance * distance);
                    const float weight = std::pow(depth / size, 4.0f);
                    normal += Vector3(dx, dy, depth) / ball.radius * weight;
                    weights += weight;
                }
                cover *= std::clamp((py - y) / (size * 0.07f), 0.0f, 1.0f);  // flat below
                uint8_t* pixel = &pixels[(size_t(py) * width + (at + width) % width) * 4];
                if (cover * 255 <= pixel[1]) {
                    if (pixel[1] == 0) pixel[2] = uint8_t(rank * 255);
                    continue;
                }
                const float rising = (py - y) / (size * 0.6f);
                const float shine = weights > 0 ? Vector3::Dot(normal / weights, light) : 0.4f;
                pixel[0] = uint8_t(std::clamp(0.1f + 0.6f * shine + 0.4f * rising, 0.0f, 1.0f) * 255);
                pixel[1] = uint8_t(cover * 255);
                pixel[2] = uint8_t(rank * 255);
            }
        }
    }
    return pixels;
}

}  // namespace engine
