#include "weapons/look/CameraHeight.h"

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/CharacterController.h"
#include "weapons/kit/KitLog.h"

namespace game::Ombrevo::Kestrune {

void CameraHeight::LateUpdate() {
    if (!characterController)
        return Log::kill("Component " + Name() + " on GameObject " + Name() +
                         " has missing references, and willnot correctly function. Please fix this so the component "
                         "can work properly!");
    height = Math::Lerp(height, 0.9f * characterController->Height(), interpolationSpeed * Time().Delta());
    transform.SetLocalPosition({0, height - characterController->BehindOnStairs(), 0});
}

}  // namespace game::Ombrevo::Kestrune
