#pragma once

#include "engine/base/Component.h"

namespace game {

// Sets the field of view of the first-person camera. The player's character calls SetFoV every frame; the call has no
// effect while the binoculars are in use or zoom out.
class CameraFieldOfView : public Component {
public:
    Ref<engine::Camera> _camera;
    Ref<GameObject> hands;                          // hidden while the player looks through the binoculars
    float _binocularMinFOV = 65, _defaultFOV = 80;  // degrees

    engine::Camera* Camera() const { return _camera.Get(); }
    Transform* CameraTransform() const;

    void SetFoV(float degrees);
    // How much slower the view has to turn now, so that the picture moves as fast as without binoculars or a scope.
    float LookSpeed() const;
    void OnBinocularActivated() { ZoomTo(_binocularMinFOV, true); }
    void OnBinocularDeactivated() { ZoomTo(_defaultFOV, false); }

    void Update() override;

private:
    static constexpr float _zoomInSpeed = 110, _zoomOutSpeed = 200;  // degrees a second

    void ZoomTo(float degrees, bool activated);

    bool _canSetFOVDirectly = true;
    bool _changingFOVSmooth = false;
    bool _binocularActivated = false;
    float _targetSmoothFOVValue = _defaultFOV;
};

}  // namespace game
