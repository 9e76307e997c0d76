#pragma once

#include "engine/anim/CameraRig.h"
#include "engine/base/Component.h"
#include "engine/render/Camera.h"

namespace game {

class FlyController;

// Moves the camera behind an aircraft or a guided missile.
class SimpleCameraController : public Component {
public:
    Ref<FlyController> flyController;  // the aircraft, whose boost widens the view; null for a missile
    Ref<engine::Camera> camera;
    Ref<CameraRig> virtualCam;

    // Moves the camera behind the pivot at once, without a smooth way.
    void UpdateCamPosInstantly(Transform& cameraPivot, Transform& lookAt, Vector3 composerOffset,
                               Vector3 transposerOffset);

    void Start() override;
    void Update() override;

private:
    float defaultFov = 60, nitroFov = 78;  // degrees
};

}  // namespace game
