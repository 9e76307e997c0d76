#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "player/RolesConfig.h"

namespace game {

// Shows the one of a model's variants that belongs to the local player's role. It chooses only once.
class RolesWeaponSkinSelector : public Component {
public:
    struct RoleAndSkin {
        RolesConfig::RoleType role = RolesConfig::None;
        Ref<GameObject> skin;
    };

    Ref<Transform> skinsParent;  // parent of the variants
    std::vector<RoleAndSkin> rolesAndSkins;

    void Start() override { StartRoutine(Choose()); }

private:
    Routine Choose();
};

// Puts the cuffs of the player's role round the wrists that he sees of himself. Replaces those of his previous role.
void PutOnCuffs(GameObject& avatar);

}  // namespace game
