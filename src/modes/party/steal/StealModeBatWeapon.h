#pragma once

#include "engine/render/MeshRenderer.h"

namespace game::Logic::StealMode {

// Makes the player's crowbar a bat, which knocks bots down.
class StealModeBatWeapon : public Component {
public:
    Ref<GameObject> _batModel;

    void Wake() override;
    void OnHit(GameObject& struck) const;
};

}  // namespace game::Logic::StealMode
