#include "scene/SimpleCameraController.h"

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "vehicles/FlyGameController.h"
#include "vehicles/craft/FlyController.h"

namespace game {

void SimpleCameraController::Start() {
    if (!camera) return;
    defaultFov = camera->fieldOfView;
    nitroFov = defaultFov * 1.3f;
}

void SimpleCameraController::UpdateCamPosInstantly(Transform& cameraPivot, Transform& lookAt, Vector3 composerOffset,
                                                   Vector3 transposerOffset) {
    if (!virtualCam) virtualCam = Ref<CameraRig>(GetComponentInChildren<CameraRig>(true));
    if (!virtualCam) return;
    virtualCam->transform.SetPosition(cameraPivot.Position());
    virtualCam->follow = Ref<Transform>(cameraPivot);
    virtualCam->lookAt = Ref<Transform>(lookAt);
    virtualCam->lookOffset = composerOffset;
    virtualCam->followOffset = transposerOffset;
    virtualCam->Snap();
}

void SimpleCameraController::Update() {
    const FlyGameController* controls = FlyGameController::Instance();
    if (!controls || !flyController || !virtualCam || !camera) return;
    const bool boosts = controls->nitro && flyController->isAbleToNitro;
    camera->fieldOfView = Math::Lerp(camera->fieldOfView, boosts ? nitroFov : defaultFov, Time().Delta() * 10);
}

}  // namespace game
