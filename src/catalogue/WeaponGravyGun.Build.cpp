// The gravity gun as the player carries it.
#include "catalogue/WeaponGravyGun.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleEffect.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/WeaponBuilder.h"

namespace game {

namespace {

// One material for all that glows, so that the gun can change its colour.
MaterialRef TintGlow(GameObject& gun, Color color) {
    auto glow = std::make_shared<Material>("Gravity", color);
    glow->glow = color;
    if (Transform* part = gun.GetTransform().Find("Glow"))
        for (auto* renderer : part->GetComponentsInChildren<MeshRenderer>(true))
            for (MaterialRef& material : renderer->materials) material = glow;
    return glow;
}

LineRenderer& AddBeam(GameObject& gun, const MaterialRef& glow) {
    GameObject& object = GameObject::Create("Beam", &gun.GetTransform());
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
    // The part that is being built is carried on a layer of its own, so that the aim goes through it.
    gun.layerMask = ~Layer::Mask(Layer::IgnoreRaycast, Layer::UI, Layer::Character, Layer::PlayerParts,
                                 Layer::AllyShots, Layer::Buildings, Layer::Garbage);
    gun.lineStart = object.GetTransform().Find("Muzzle");
    gun.colorMaterial = TintGlow(object, Color(0.35f, 0.75f, 1));
    gun.gravityLaser = AddBeam(object, gun.colorMaterial);
    GameObject& flash = Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/GravityFlash"), gun.lineStart.Get());
    gun.muzzleFlash = flash.GetComponent<MuzzleFlash>();
    GameObject& sparks = GameObject::Create("Lightening", gun.lineStart.Get());
    sparks.SetActive(false);
    BuildEffect("gravity-hold", sparks);
    gun.lightening = sparks;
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

}  // namespace game
