#include "weapons/FlameJet.h"

#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Clock.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/ParticleEffect.h"
#include "weapons/Pool.h"
#include "world/FlameCollision.h"

namespace game {

FlameJet FlameJet::Build(GameObject& gun, const char* patch) {
    FlameJet jet;
    Transform* muzzle = gun.GetTransform().FindChildByName("Muzzle");
    GameObject& flames = GameObject::Create("Flames", muzzle ? muzzle : &gun.GetTransform());
    BuildEffect("flame-thrower", flames);
    for (ParticleSystem* system : flames.GetComponentsInChildren<ParticleSystem>(true))
        jet.flameFx.emplace_back(system);
    ParticleSystem& stream = *jet.flameFx.front();
    stream.collidesWith = Layer::Mask(Layer::Default) | Layer::Bodies;
    stream.reportsContacts = true;
    jet.touch = flames.AddComponent<FlameCollision>();
    jet.touch->fireFlatPool =
        GameObject::Create("FireFields", &gun.GetTransform().Root()).AddComponent<Pool>([patch](Pool& pool) {
            pool.orig = Resources().Load<GameObject>(patch);
            pool.capacity = 8;
        });
    jet.audioSource = gun.AddComponent<AudioSource>([](AudioSource& sound) {
        sound.clip = MakeSound("fire", 8);
        sound.loop = true;
        sound.volume = 0;
    });
    return jet;
}

void FlameJet::Burst() const {
    for (const auto& flames : flameFx)
        if (flames && !flames->bursts.empty()) flames->Emit(flames->bursts.front().most);
}

void FlameJet::FadeSound(bool on) const {
    if (audioSource) audioSource->volume = Math::MoveTowards(audioSource->volume, on ? 1 : 0, 5 * Time().Delta());
}

}  // namespace game
