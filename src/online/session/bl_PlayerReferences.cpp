#include "online/session/bl_PlayerReferences.h"

#include "engine/physics/PhysicsWorld.h"
#include "player/MainUIManager.h"
#include "scene/CameraFieldOfView.h"

namespace game::TarnwickOnline {

Ray bl_PlayerReferences::Aim() const {
    if (!playerCamera) return {transform.Position(), transform.Forward()};
    if (const auto hud = MainUIManager::Instance(); hud && hud->crossHair)
        return playerCamera->ScreenPointToRay(Vector2(hud->crossHair->GetTransform().Position()));
    return {playerCamera->transform.Position(), playerCamera->transform.Forward()};
}

const std::vector<Ref<Collider>>& bl_PlayerReferences::AllColliders() {
    if (colliders.empty())
        for (Collider* part : GetComponentsInChildren<Collider>(true)) colliders.emplace_back(part);
    return colliders;
}

void bl_PlayerReferences::IgnoreColliders(const std::vector<Ref<Collider>>& others, bool ignore) {
    for (const Ref<Collider>& own : AllColliders())
        for (const Ref<Collider>& other : others)
            if (own && other) Physics().IgnoreCollision(*own, *other, ignore);
}

float bl_PlayerReferences::DefaultCameraFOV() const {
    return defaultView > 0 || !playerCamera ? defaultView : playerCamera->fieldOfView;
}

void bl_PlayerReferences::SetDefaultCameraFOV(float degrees) {
    const bool isZoomed = playerCamera && playerCamera->fieldOfView < defaultView;
    defaultView = degrees;
    if (!playerCamera) return;
    if (!isZoomed) playerCamera->fieldOfView = degrees;
    if (auto* binoculars = playerCamera->GetComponent<CameraFieldOfView>()) binoculars->_defaultFOV = degrees;
}

}  // namespace game::TarnwickOnline
