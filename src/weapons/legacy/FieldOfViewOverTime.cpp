#include "weapons/legacy/FieldOfViewOverTime.h"

#include "engine/anim/Tween.h"
#include "engine/render/Camera.h"

namespace game::Ombrevo::Kestrune::Legacy {

void FieldOfViewOverTime::Start() {
    auto* camera = GetComponent<Camera>();
    if (!camera) return;
    camera->fieldOfView = from;
    Tweens::Value(*camera, &Camera::fieldOfView, to, seconds);
}

}  // namespace game::Ombrevo::Kestrune::Legacy
