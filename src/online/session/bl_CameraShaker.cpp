#include "online/session/bl_CameraShaker.h"

#include <cmath>

#include "engine/base/Clock.h"
#include "engine/math/Quaternion.h"

namespace game::TarnwickOnline {

void bl_CameraShaker::SetShake(const ShakerPresent& present, const std::string& key) {
    shakes[key] = {present, Time().Now()};
}

void bl_CameraShaker::LateUpdate() {
    const double now = Time().Now();
    std::erase_if(shakes, [now](const auto& each) { return now >= each.second.began + each.second.present.duration; });
    if (shakes.empty() && !turned) return;
    Vector3 turn;
    for (const auto& [key, shake] : shakes) {
        const float time = float(now - shake.began);
        const float strength = shake.present.amplitude * (1 - time / shake.present.duration);
        turn += Vector3(std::sin(time * 71), std::sin(time * 53 + 1), std::sin(time * 37 + 2)) * strength;
    }
    turned = !shakes.empty();
    transform.SetLocalRotation(Quaternion::Euler(turn));
}

}  // namespace game::TarnwickOnline
