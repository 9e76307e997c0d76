#include "weapons/look/WallAvoidance.h"

#include "engine/physics/PhysicsWorld.h"
#include "weapons/kit/KitLog.h"

namespace game::Ombrevo::Kestrune {

void WallAvoidance::Update() {
    if (!playerCamera) return Log::ReferenceError(*this);
    hasWall =
        bool(Physics().SphereCast({playerCamera->Position(), playerCamera->Forward()}, radius, distance, layerMask));
}

}  // namespace game::Ombrevo::Kestrune
