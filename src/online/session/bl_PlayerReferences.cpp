#include "online/session/bl_PlayerReferences.h"

#include "engine/physics/PhysicsWorld.h"

namespace game::TarnwickOnline {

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
    defaultView = degrees;
    if (playerCamera) playerCamera->fieldOfView = degrees;
}

}  // namespace game::TarnwickOnline
