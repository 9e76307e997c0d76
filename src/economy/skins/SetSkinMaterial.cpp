#include "economy/skins/SetSkinMaterial.h"

#include "catalogue/GravityGunBase.h"
#include "economy/skins/WornModel.h"
#include "engine/render/LineRenderer.h"
#include "weapons/WeaponBuilder.h"

namespace game {

using Category = SkinsSelectionConfig::SkinCategoryTypes;

void SetSkinMaterial::SetSkin(int number, int) {
    const auto* skin = SkinsSelectionConfig::Find(categoryType, number);
    auto* gun = GetComponent<GravityGunBase>();
    if (!skin || (gun && gun->red && number != 0)) return;
    if (worn != number) Dress(*skin);
    worn = number;
    _loaded = true;
    if (gun) {
        // Copies of a gun share the material of their template, but each player has a skin of his own.
        gun->colorMaterial = std::make_shared<Material>(*gun->colorMaterial);
        gun->gravityLaser->materials = {gun->colorMaterial};
        gun->TintGlow(gameObject);
        gun->red ? gun->SetRedtLaserColor() : gun->SetDefaultLaserColor(skin->color);
    } else {  // the beam of another player's gun
        for (auto* beam : GetComponentsInChildren<LineRenderer>(true)) beam->startColor = beam->endColor = skin->color;
    }
}

void SetSkinMaterial::Dress(const SkinsSelectionConfig::Skin& skin) {
    WearModel(gameObject, model, skin.material);
    if (decor) Destroy(*decor);
    decor = {};
    if (skin.decor.empty()) return;
    GameObject& part = gameObject.AddChild("Decor");
    BuildModel("weapons/" + skin.decor, part, HeldModel());
    part.SetLayerInTree(gameObject.Layer());
    decor = part;
}

SetSkinMaterial& SetSkinMaterial::AddTo(GameObject& weapon, Category category, bool told) {
    auto& skin = weapon.AddComponent<SetSkinMaterial>([&](SetSkinMaterial& made) {
        made.categoryType = category;
        made.block = told;
        made.model = category == Category::Physgun ? "gravity-gun" : "crowbar";
    });
    if (auto* gun = weapon.GetComponent<GravityGunBase>()) gun->_setSkinMaterial = skin;
    return skin;
}

}  // namespace game
