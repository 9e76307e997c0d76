#include "weapons/WaterGun.h"

#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/ParticleEffect.h"
#include "weapons/Pool.h"
#include "weapons/WeaponBuilder.h"
#include "world/Water.h"

namespace game {

void WaterGun::Wake() {
    Weapon::Wake();
    for (const auto& stream : particleSystems) particles.push_back(stream ? stream->rate : 0);
}

void WaterGun::Update() {
    Weapon::Update();
    const bool pressed = IsFireButtonPressed();
    if (pressed || !oneTime)
        for (size_t each = 0; each < particles.size(); ++each)
            if (particleSystems[each]) particleSystems[each]->rate = pressed ? particles[each] : 0;
    oneTime = !pressed;
    if (audioSource) audioSource->volume = Math::MoveTowards(audioSource->volume, pressed ? 1 : 0, 5 * Time().Delta());
}

namespace {

using Ombrevo::Kestrune::WeaponType;

const WeaponMaker waterGun(WeaponType::WaterGun, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& gun = object.AddComponent<WaterGun>();
    Transform* muzzle = object.GetTransform().FindChildByName("Muzzle");
    GameObject& stream = GameObject::Create("Stream", muzzle ? muzzle : &object.GetTransform());
    BuildEffect("water-gun", stream);
    for (ParticleSystem* system : stream.GetComponentsInChildren<ParticleSystem>(true))
        gun.particleSystems.emplace_back(system);
    ParticleSystem& jet = *gun.particleSystems.front();
    jet.collidesWith = Layer::Mask(Layer::Default, Layer::GravyGunObject, Layer::Enemy);
    jet.reportsContacts = true;
    jet.bounce = 0.25f;
    jet.lossPerContact = 0.7f;
    stream.AddComponent<Water>().puddlesPool =
        GameObject::Create("Puddles", &object.GetTransform().Root()).AddComponent<Pool>([](Pool& pool) {
            pool.orig = Resources().Load<GameObject>("Prefabs/World/Puddle");
            pool.capacity = 12;
        });
    gun.audioSource = object.AddComponent<AudioSource>([](AudioSource& sound) {
        sound.clip = MakeSound("stream", 9);
        sound.loop = true;
        sound.volume = 0;
    });
    return gun;
});

}  // namespace

}  // namespace game
