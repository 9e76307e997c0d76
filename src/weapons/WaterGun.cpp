/*
 * Runs the water jet from the state of the fire button; the jet is switched when that state
 * changes, while its sound fades in each update.
 */
#include "weapons/WaterGun.h"

#include "weapons/WeaponBuilder.h"

namespace game {

void WaterGun::Update() {
    Weapon::Update();
    const bool pressed = IsFireButtonPressed();
    if (pressed != sprays) jet.Turn(pressed);
    sprays = pressed;
    jet.FadeSound(pressed);
}

namespace {

using Ombrevo::Kestrune::WeaponType;

const WeaponMaker waterGun(WeaponType::WaterGun, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& gun = object.AddComponent<WaterGun>();
    gun.jet = WaterJet::Build(object);
    return gun;
});

}  // namespace

}  // namespace game
