#pragma once

#include "online/session/bl_PlayerRagdollBase.h"

namespace game::TarnwickOnline {

class bl_PlayerReferences;

// Lets the body in which others see a player fall. That of a dead player leaves the avatar and lies there for a while.
class bl_PlayerRagdoll : public bl_PlayerRagdollBase {
public:
    Ref<Transform> RightHand;

    void Ragdolled(const RagdollInfo& info) override;
    void SetLocalRagdoll(const RagdollInfo& info) override;
    void IgnoreColliders(const std::vector<Ref<Collider>>& others, bool ignore) override;

    void Wake() override;

private:
    void GoLimp(const RagdollInfo& info, Vector3 velocity);

    Ref<bl_PlayerReferences> parts;
};

}  // namespace game::TarnwickOnline
