#include "weapons/online/CameraLook.h"

#include "core/Authority.h"
#include "engine/base/Clock.h"

namespace game::OmbrevoCOnline::Kestrune {

void CameraLook::LateUpdate() {
    if (DecidesFor(gameObject)) {
        Ombrevo::Kestrune::CameraLook::LateUpdate();
        _netRotation = transform.LocalRotation();
    } else {
        const float part = Time().RealDelta() * 15;
        transform.SetLocalRotation(Clamp(Quaternion::Slerp(transform.LocalRotation(), _netRotation, part)));
    }
}

}  // namespace game::OmbrevoCOnline::Kestrune
