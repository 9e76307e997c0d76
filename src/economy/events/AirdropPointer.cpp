#include "economy/events/AirdropPointer.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Coroutine.h"
#include "engine/render/Camera.h"

namespace game {

void AirdropPointer::Update() {
    const Camera* view = Camera::OnScreen();
    if (!view) return;
    constexpr float nearest = 5, farthest = 100;
    const float distance = Vector3::Distance(view->transform.Position(), transform.Position());
    const float part = (std::clamp(distance, nearest, farthest) - nearest) / (farthest - nearest);
    // A crate that fell off a car may lie on its side.
    const Vector3 above = Vector3::Up * (_minPosY + part * (_maxPosY - _minPosY));
    _pointer->SetPose(transform.Position() + above, Quaternion::Identity);
    _pointer->SetLocalScale(Vector3::One * SizeFor(*view));
}

// Scales the arrow so that it fills at least a sixteenth of the picture's height at any distance.
float AirdropPointer::SizeFor(const Camera& view) const {
    const float distance = Vector3::Distance(view.transform.Position(), _pointer->Position());
    const float pictureHeight =
        2 * distance * std::tan(view.fieldOfView / 2 * DegreesToRadians);  // metres, at the arrow
    return std::max(1.0f, pictureHeight / 16 / _pointerHeight);
}

void AirdropPointer::Show(float duration) {
    _showPointerCoroutine.Stop();
    if (duration > 0)
        _showPointerCoroutine = StartRoutine(ShowFor(duration));
    else
        _pointer->gameObject.SetActive(true);
}

Routine AirdropPointer::ShowFor(float seconds) {
    _pointer->gameObject.SetActive(true);
    co_await RealSeconds(seconds);
    _pointer->gameObject.SetActive(false);
}

void AirdropPointer::Hide() {
    _showPointerCoroutine.Stop();
    _pointer->gameObject.SetActive(false);
}

}  // namespace game
