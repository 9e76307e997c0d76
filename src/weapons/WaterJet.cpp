/*
 * Builds and controls a gun's water stream and its looping sound. Build remembers the normal
 * rates, and Turn switches between them and zero, while FadeSound moves the volume gradually.
 */
#include "weapons/WaterJet.h"

#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/ParticleEffect.h"
#include "world/Water.h"

namespace game {

WaterJet WaterJet::Build(GameObject& gun) {
    WaterJet jet;
    Transform* muzzle = gun.GetTransform().FindChildByName("Muzzle");
    GameObject& stream = GameObject::Create("Stream", muzzle ? muzzle : &gun.GetTransform());
    ParticleSystem& drops = BuildEffect("water-gun", stream);
    drops.collidesWith = Layer::Mask(Layer::Default) | Layer::Bodies;
    drops.reportsContacts = true;
    drops.bounce = 0.25f;
    drops.lossPerContact = 0.7f;
    for (ParticleSystem* system : stream.GetComponentsInChildren<ParticleSystem>(true)) {
        jet.particleSystems.emplace_back(system);
        // The rate is stored at the same index as its system, and before Turn(false) below sets it
        // to zero; Turn relies on both.
        jet.particles.push_back(system->rate);
    }
    stream.AddComponent<Water>();
    jet.audioSource = gun.AddComponent<AudioSource>([](AudioSource& sound) {
        sound.clip = MakeSound("stream", 9);
        sound.loop = true;
        sound.volume = 0;
    });
    jet.Turn(false);
    return jet;
}

void WaterJet::Turn(bool on) {
    for (size_t each = 0; each < particleSystems.size(); ++each)
        if (particleSystems[each]) particleSystems[each]->rate = on ? particles[each] : 0;
}

void WaterJet::FadeSound(bool on) {
    // A full fade takes a fifth of a second, as the volume changes by 5 a second.
    if (audioSource) audioSource->volume = Math::MoveTowards(audioSource->volume, on ? 1 : 0, 5 * Time().Delta());
}

}  // namespace game
