#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "player/RolesConfig.h"

namespace game {

// Shows, of the looks that a model has, the one that belongs to the own player's role. It chooses once.
class RolesWeaponSkinSelector : public Component {
public:
    struct RoleAndSkin {
        RolesConfig::RoleType role = RolesConfig::None;
        Ref<GameObject> skin;
    };

    Ref<Transform> skinsParent;  // its children are the looks
    std::vector<RoleAndSkin> rolesAndSkins;

    void Start() override { StartRoutine(Choose()); }

private:
    Routine Choose();
};

// What the own player's profession wears round his wrists, before his own eyes. Replaces that of the last one.
void PutOnCuffs(GameObject& avatar);

}  // namespace game
