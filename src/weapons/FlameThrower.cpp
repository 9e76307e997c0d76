#include "weapons/FlameThrower.h"

#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/ParticleEffect.h"
#include "weapons/Pool.h"
#include "weapons/WeaponBuilder.h"
#include "world/FlameCollision.h"

namespace game {

void FlameThrower::Fire(float) {
    for (const auto& flames : flameFx)
        if (flames && !flames->bursts.empty()) flames->Emit(flames->bursts.front().most);
}

void FlameThrower::Update() {
    const float wanted = IsFireButtonPressed() ? 1 : 0;
    if (audioSource) audioSource->volume = Math::MoveTowards(audioSource->volume, wanted, 5 * Time().Delta());
}

namespace {

using Ombrevo::Kestrune::WeaponType;

const WeaponMaker flameThrower(WeaponType::FlameThrower, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& gun = object.AddComponent<FlameThrower>();
    Transform* muzzle = object.GetTransform().FindChildByName("Muzzle");
    GameObject& flames = GameObject::Create("Flames", muzzle ? muzzle : &object.GetTransform());
    BuildEffect("flame-thrower", flames);
    for (ParticleSystem* system : flames.GetComponentsInChildren<ParticleSystem>(true))
        gun.flameFx.emplace_back(system);
    ParticleSystem& jet = *gun.flameFx.front();
    jet.collidesWith = Layer::Mask(Layer::Default, Layer::GravyGunObject, Layer::Enemy);
    jet.reportsContacts = true;
    flames.AddComponent<FlameCollision>().fireFlatPool =
        GameObject::Create("FireFields", &object.GetTransform().Root()).AddComponent<Pool>([](Pool& pool) {
            pool.orig = Resources().Load<GameObject>("Prefabs/World/FireField");
            pool.capacity = 8;
        });
    gun.audioSource = object.AddComponent<AudioSource>([](AudioSource& sound) {
        sound.clip = MakeSound("fire", 8);
        sound.loop = true;
        sound.volume = 0;
    });
    return gun;
});

}  // namespace

}  // namespace game
