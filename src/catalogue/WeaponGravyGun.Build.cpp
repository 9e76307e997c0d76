// Builds the parts that all gravity guns share, and the gun of the offline player.
#include "catalogue/WeaponGravyGun.h"
#include "core/Layers.h"
#include "economy/skins/SetSkinMaterial.h"
#include "engine/data/Resources.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleEffect.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/WeaponBuilder.h"

namespace game {

namespace {

LineRenderer& AddBeam(GameObject& gun, const MaterialRef& glow) {
    GameObject& object = gun.AddChild("Beam");
    object.SetActive(false);
    auto& beam = object.AddComponent<LineRenderer>();
    beam.startWidth = 0.02f;
    beam.endWidth = 0.05f;
    beam.materials = {glow};
    beam.castsShadows = false;
    return beam;
}

const WeaponMaker gravityGun(Ombrevo::Kestrune::WeaponType::GravyGun, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& gun = object.AddComponent<WeaponGravyGun>();
    gun.BuildParts(object);
    SetSkinMaterial::AddTo(object, SkinsSelectionConfig::SkinCategoryTypes::Physgun, false);
    return gun;
});

GameObject* MakeFlash() {
    GameObject& flash = GameObject::CreateTemplate("Gravity Flash");
    BuildEffect("gravity-flash", flash);
    flash.AddComponent<MuzzleFlash>();
    return &flash;
}

const ResourceMaker<GameObject> flash("Prefabs/Weapons/GravityFlash", MakeFlash);

}  // namespace

void GravityGunBase::TintGlow(GameObject& gun) {
    if (Transform* part = gun.GetTransform().Find("Glow"))
        for (auto* renderer : part->GetComponentsInChildren<MeshRenderer>(true))
            for (MaterialRef& material : renderer->materials) material = colorMaterial;
}

void GravityGunBase::BuildParts(GameObject& gun) {
    // Building parts that are being placed have a layer of their own, which the aim ignores.
    layerMask = ~Layer::Mask(Layer::IgnoreRaycast, Layer::UI, Layer::Character, Layer::PlayerParts, Layer::AllyShots,
                             Layer::Buildings, Layer::Garbage);
    lineStart = gun.GetTransform().Find("Muzzle");
    colorMaterial = std::make_shared<Material>("Gravity", defaultColor);
    colorMaterial->glow = defaultColor;
    TintGlow(gun);
    gravityLaser = AddBeam(gun, colorMaterial);
    GameObject& flashes = Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/GravityFlash"), lineStart.Get());
    spawnFlash = flashes.GetComponent<MuzzleFlash>();
    GameObject& sparks = GameObject::Create("Lightening", lineStart.Get());
    sparks.SetActive(false);
    BuildEffect("gravity-hold", sparks);
    lightening = sparks;
}

}  // namespace game
