#include "support/Earphones.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/audio/Audio.h"

using namespace engine;

Earphones::Earphones() {
    if (!Audio().OpenRecorder()) throw std::runtime_error("the sound library cannot record");
}

void Earphones::Listen(double seconds) {
    heard.clear();
    constexpr double frame = 1.0 / 60;
    for (double left = seconds; left > 1e-6; left -= frame) {
        World::Current().Step(frame);
        const std::vector<float> sound = Audio().Record(frame);
        for (size_t i = 0; i + 1 < sound.size(); i += 2) heard.emplace_back(sound[i], sound[i + 1]);
    }
}

Vector2 Earphones::Loudest() const {
    Vector2 loudest;
    for (const Vector2 moment : heard)
        loudest = {std::max(loudest.x, std::abs(moment.x)), std::max(loudest.y, std::abs(moment.y))};
    return loudest;
}

float Earphones::Peak() const { return std::max(Loudest().x, Loudest().y); }

float Earphones::Steepest() const {
    float steepest = 0;
    for (size_t i = 1; i < heard.size(); ++i)
        steepest = std::max({steepest, std::abs(heard[i].x - heard[i - 1].x), std::abs(heard[i].y - heard[i - 1].y)});
    return steepest;
}
