#pragma once

#include "engine/anim/CameraRig.h"
#include "engine/base/Component.h"
#include "engine/render/Camera.h"

namespace game {

class FlyController;

// Carries the camera behind a craft or a guided missile.
class SimpleCameraController : public Component {
public:
    Ref<FlyController> flyController;  // the craft, whose boost widens the view; none for a missile
    Ref<engine::Camera> camera;
    Ref<CameraRig> virtualCam;

    // The camera is there at once.
    void UpdateCamPosInstantly(Transform& cameraPivot, Transform& lookAt, Vector3 composerOffset,
                               Vector3 transposerOffset);

    void Start() override;
    void Update() override;

private:
    float defaultFov = 60, nitroFov = 78;  // degrees
};

}  // namespace game
