#include "modes/party/steal/PlayerSkinApplier.h"

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/World.h"

namespace game::Logic::StealMode {

using SkinCategory = SkinsSelectionConfig::SkinCategoryTypes;

void PlayerSkinApplier::Start() {
    if (_randomSkinOnStart) SetRandomSkin();
}

void PlayerSkinApplier::SetRandomSkin() {
    std::vector<int> skins;
    if (const auto* category = SkinsSelectionConfig::Instance().GetCategoryByType(SkinCategory::Skins))
        for (const auto& skin : category->skins)
            if (!skin.IsDisabled) skins.push_back(skin.skinId);
    if (!skins.empty()) SetSkin(Random().Pick(skins));
}

void PlayerSkinApplier::SetSkin(int index) {
    const auto* skin = SkinsSelectionConfig::Find(SkinCategory::Skins, index);
    if (!skin) return;
    const int layer = gameObject.Layer();
    BuildHumanoid(skin->remotePlayerSkin, gameObject);
    if (Transform* body = transform.Find("Body")) body->gameObject.SetLayer(layer);
    if (_headCollider) {
        const float radius = index == 0 || index == 3 ? 0.16f : 0.25f;
        _headCollider->SetRadius(radius);
        _headCollider->SetCenter(_headCollider->Center().WithY(radius));
    }
    OnSkinChanged(index);
}

}  // namespace game::Logic::StealMode
