#include "modes/roleplay/RolesWeaponSkinSelector.h"

#include <algorithm>

#include "core/Layers.h"
#include "core/Lower.h"
#include "engine/base/Coroutine.h"
#include "engine/base/EnumNames.h"
#include "online/session/NetPlayer.h"
#include "weapons/WeaponBuilder.h"

namespace game {

Routine RolesWeaponSkinSelector::Choose() {
    while (!NetPlayer::OwnRole()) co_await NextFrame();
    const auto chosen = std::ranges::find(rolesAndSkins, NetPlayer::OwnRole()->type, &RoleAndSkin::role);
    if (chosen == rolesAndSkins.end() || !skinsParent) co_return;
    for (Transform* look : skinsParent->Children()) look->gameObject.SetActive(chosen->skin == &look->gameObject);
}

void PutOnCuffs(GameObject& avatar) {
    for (const char* side : {"LeftLowerArm", "RightLowerArm"}) {
        Transform* arms = avatar.GetTransform().FindChildByName("Arms");
        Transform* arm = arms ? arms->FindChildByName(side) : nullptr;
        if (!arm) continue;
        if (Transform* old = arm->Find("Cuffs")) Destroy(old->gameObject);
        GameObject& cuffs = GameObject::Create("Cuffs", arm);
        cuffs.AddComponent<RolesWeaponSkinSelector>([&](RolesWeaponSkinSelector& selector) {
            selector.skinsParent = cuffs.GetTransform();
            for (const RolesConfig::Role& role : RolesConfig::Instance().Roles()) {
                const std::string name(NameOf(role.type));
                GameObject& look = cuffs.AddChild(name);
                look.SetActive(false);
                BuildModel("weapons/cuffs/" + Lower(name), look, HeldModel());
                selector.rolesAndSkins.push_back({role.type, look});
            }
        });
        cuffs.SetLayerInTree(Layer::PlayerParts);
    }
}

}  // namespace game
