#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Vector.h"
#include "engine/physics/Collider.h"

namespace game::TarnwickOnline {

struct RagdollInfo {
    Vector3 ForcePosition;  // place of the blow; zero or Vector3::Up: no place
    Vector3 Velocity;
    bool IsFromExplosion = false;
    bool AutoDestroy = true;         // the player is dead; otherwise he gets up again
    Ref<GameObject> RightHandChild;  // stays in the hand
};

// Lets a player's body fall.
class bl_PlayerRagdollBase : public Component {
public:
    virtual void Ragdolled(const RagdollInfo& info) = 0;
    virtual void SetLocalRagdoll(const RagdollInfo& info) = 0;  // for this device's player
    virtual void IgnoreColliders(const std::vector<Ref<Collider>>& others, bool ignore) = 0;
};

}  // namespace game::TarnwickOnline
