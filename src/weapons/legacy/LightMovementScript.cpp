#include "weapons/legacy/LightMovementScript.h"

#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/Light.h"

namespace game::Ombrevo::Kestrune::Legacy {

void LightMovementScript::Start() {
    light = GetComponent<Light>();
    home = goal = transform.LocalPosition();
    if (light) brightness = brightnessGoal = light->intensity;
}

void LightMovementScript::Update() {
    wait -= Time().Delta();
    if (wait <= 0 && speed > 0) {
        wait = 1 / speed;
        goal = home + Random().InUnitSphere() * reach;
        brightnessGoal = brightness * Random().Range(1 - flicker, 1 + flicker);
    }
    const float part = Math::Clamp01(speed * Time().Delta());
    transform.SetLocalPosition(Vector3::Lerp(transform.LocalPosition(), goal, part));
    if (light) light->intensity += (brightnessGoal - light->intensity) * part;
}

}  // namespace game::Ombrevo::Kestrune::Legacy
