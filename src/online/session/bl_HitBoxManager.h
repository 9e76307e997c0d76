#pragma once

#include <vector>

#include "online/session/bl_HitBox.h"

namespace game::TarnwickOnline {

class bl_PlayerHealthManagerBase;

// The parts of a player's body that can be struck. Hits on all of them go to healthManager.
class bl_HitBoxManager : public Component {
public:
    std::vector<Ref<bl_HitBox>> hitBoxes;
    Ref<bl_PlayerHealthManagerBase> healthManager;

    // Makes a hit box of each bone that has a collider: see AddRagdollParts.
    void SetupHitboxes(GameObject& figure);
    void OnHit(const DamageData& damageData, bl_HitBox& struck);
};

}  // namespace game::TarnwickOnline
