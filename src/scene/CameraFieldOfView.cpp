#include "scene/CameraFieldOfView.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/Camera.h"

namespace game {

Transform* CameraFieldOfView::CameraTransform() const { return _camera ? &_camera->transform : nullptr; }

void CameraFieldOfView::SetFoV(float degrees) {
    if (_canSetFOVDirectly && _camera) _camera->fieldOfView = degrees;
}

float CameraFieldOfView::LookSpeed() const { return _camera ? std::min(1.0f, _camera->fieldOfView / _defaultFOV) : 1; }

void CameraFieldOfView::ZoomTo(float degrees, bool activated) {
    if (hands) hands->SetActive(!activated);
    _binocularActivated = activated;
    _canSetFOVDirectly = false;
    _changingFOVSmooth = true;
    _targetSmoothFOVValue = degrees;
}

void CameraFieldOfView::Update() {
    if (!_changingFOVSmooth || !_camera) return;
    const float speed = _binocularActivated ? _zoomInSpeed : _zoomOutSpeed;
    _camera->fieldOfView = Math::MoveTowards(_camera->fieldOfView, _targetSmoothFOVValue, speed * Time().Delta());
    if (std::abs(_camera->fieldOfView - _targetSmoothFOVValue) > 0.05f) return;
    _changingFOVSmooth = false;
    if (!_binocularActivated) _canSetFOVDirectly = true;
}

}  // namespace game
