#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Vector.h"
#include "engine/physics/Collider.h"

namespace game::TarnwickOnline {

struct RagdollInfo {
    Vector3 ForcePosition;  // of the blow
    Vector3 Velocity;
    bool IsFromExplosion = false;
    bool AutoDestroy = true;         // he is dead; else he gets up again
    Ref<GameObject> RightHandChild;  // stays in his hand
};

// Lets a player's body fall.
class bl_PlayerRagdollBase : public Component {
public:
    virtual void Ragdolled(const RagdollInfo& info) = 0;
    virtual void SetLocalRagdoll(const RagdollInfo& info) = 0;  // of the own player
    virtual void IgnoreColliders(const std::vector<Ref<Collider>>& others, bool ignore) = 0;
};

}  // namespace game::TarnwickOnline
