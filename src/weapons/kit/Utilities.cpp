#include "weapons/kit/Utilities.h"

#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"

namespace game::Ombrevo::Kestrune {

void PortalTeleport::Start() {
    if (canvasGroup) canvasGroup->alpha = 0;
}

void PortalTeleport::OnTriggerEnter(Collider& other) {
    if (other.Tag() == "Player") StartRoutine(LoadScene());
}

Routine PortalTeleport::LoadScene() {
    // Keeps the portal and the loading screen while their scene is replaced.
    for (GameObject* object : {&gameObject, loadingScreen.Get()}) {
        if (object) object->KeepAcrossScenes();
    }
    if (loadingScreen) loadingScreen->SetActive(true);
    if (sceneText) sceneText->SetText(displayName);
    co_await Fade(1);
    co_await GetScenes().Load(sceneToLoad)->Done();
    co_await Fade(0);
    gameObject.SetActive(false);
}

Task<> PortalTeleport::Fade(float target) const {
    if (!canvasGroup) co_return;
    const float from = canvasGroup->alpha;
    for (float time = 0; canvasGroup && time < fadeDuration; time += Time().Delta()) {
        canvasGroup->alpha = Math::Lerp(from, target, time / fadeDuration);
        co_await NextFrame();
    }
    if (canvasGroup) canvasGroup->alpha = target;
}

void CopyTransform::Update() {
    if (!copy) return;
    transform.SetPose(copy->Position(), copy->Rotation());
    transform.SetLocalScale(copy->LocalScale());
}

void FaceCamera::Start() {
    if (Camera* camera = Camera::Main()) cameraTransform = camera->transform;
}

void FaceCamera::Update() {
    if (cameraTransform) transform.LookAt(cameraTransform->Position());
}

void DisplayAnimationName::Update() {
    const AnimatorControllerRef controller = cachedAnimator ? cachedAnimator->Controller() : nullptr;
    if (!currentAnimationText || !controller || controller->layers.empty()) return;
    const int now = cachedAnimator->CurrentState(0).fullHash;
    for (const AnimatorState& state : controller->layers.front().states)
        if (state.fullHash == now && !state.motions.empty() && state.motions.front().clip)
            currentAnimationText->SetText(state.motions.front().clip->name);
}

void DisplayMaterialName::Start() {
    if (mesh && materialText && !mesh->materials.empty() && mesh->materials[0])
        materialText->SetText(mesh->materials[0]->name);
}

void LimitFramerate::Wake() { defaultTargetFramerate = Graphics().frameCap; }

void LimitFramerate::Update() { Graphics().frameCap = limit ? framerate : defaultTargetFramerate; }

}  // namespace game::Ombrevo::Kestrune
