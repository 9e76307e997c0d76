#pragma once

#include "engine/render/MeshRenderer.h"

namespace game::Logic::StealMode {

// Replaces the player's crowbar by a bat that knocks bots down.
class StealModeBatWeapon : public Component {
public:
    Ref<GameObject> _batModel;

    void Wake() override;
    void OnHit(GameObject& struck) const;
};

}  // namespace game::Logic::StealMode
