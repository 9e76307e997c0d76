// The looks of the gravity gun in the player's hands: its beam and what glows on it.

#include "catalogue/WeaponGravyGun.h"
#include "core/Layers.h"
#include "engine/render/ParticleEffect.h"
#include "weapons/WeaponBuilder.h"

namespace game {

namespace {

LineRenderer& AddBeam(GameObject& gun) {
    GameObject& object = GameObject::Create("Beam", &gun.GetTransform());
    auto& beam = object.AddComponent<LineRenderer>();
    auto light = std::make_shared<Material>("Beam");
    light->unlit = light->additive = light->transparent = true;
    beam.materials = {light};
    beam.startWidth = 0.02f;
    beam.endWidth = 0.09f;
    object.SetActive(false);
    return beam;
}

const WeaponMaker maker(Ombrevo::Kestrune::WeaponType::GravyGun, [](GameObject& object) -> Ombrevo::Kestrune::Weapon& {
    auto& gun = object.AddComponent<WeaponGravyGun>();
    gun.layerMask = ~Layer::Mask(Layer::IgnoreRaycast, Layer::UI, Layer::PlayerParts, Layer::Character,
                                 Layer::Buildings);
    gun.gravityLaser = AddBeam(object);
    Transform* muzzle = object.GetTransform().Find("Muzzle");
    gun.lineStart = muzzle ? muzzle : &object.GetTransform();
    if (Transform* glow = object.GetTransform().Find("Glow"))
        if (auto* renderer = glow->GetComponent<Renderer>()) {
            gun.colorMaterial = std::make_shared<Material>(*renderer->materials.front());
            renderer->materials.front() = gun.colorMaterial;
        }
    GameObject& lightening = GameObject::Create("Lightening", &object.GetTransform());
    BuildEffect("sparks", lightening);
    lightening.SetActive(false);
    gun.lightening = lightening;
    return gun;
});

}  // namespace

}  // namespace game
