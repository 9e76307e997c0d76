#include "weapons/FireStream.h"

#include "actors/AreaBlow.h"
#include "actors/CombatActorHealth.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/ParticleEffect.h"
#include "player/LocalPlayer.h"
#include "weapons/WeaponBuilder.h"

namespace game {

void FireStream::Fire(float) { MuzzleEmit(); }

void FireStream::LateUpdate() {
    const bool pressed = IsFireButtonPressed();
    ShowStream(pressed);
    if (pressed) {
        if (!buttonWasPressed && fireSfx) {
            fireSfx->volume = sfxDefaultVolume;
            fireSfx->Play();
        }
        buttonWasPressed = true;
        fadeOutSfx = false;
        if (Time().RealNow() - lastDamageTime > damageInterval) {
            lastDamageTime = Time().RealNow();
            DealDamage();
        }
    } else if (buttonWasPressed) {
        buttonWasPressed = false;
        startSfxFadeTime = Time().RealNow();
        fadeOutSfx = true;
        sfxVolume = fireSfx ? fireSfx->volume : 0;
    }
    if (fadeOutSfx) FadeSound();
}

void FireStream::ShowStream(bool on) {
    if (on == shownFx || !fx) return;
    shownFx = on;
    if (on) {
        fx->gameObject.SetActive(true);
        fx->Play();
    } else {
        fx->Stop();
    }
}

void FireStream::FadeSound() {
    const float part = Math::Clamp01(float(Time().RealNow() - startSfxFadeTime) / sfxFadeTimer / sfxFadeTimer);
    if (fireSfx) fireSfx->volume = sfxVolume * (1 - part);
    if (part < 1) return;
    if (fireSfx) fireSfx->Stop();
    fadeOutSfx = false;
}

void FireStream::DealDamage() {
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player) return;
    Transform& body = player->TargetTransform();
    Hit flame;
    flame.amount = damage;
    flame.by = body;
    for (CombatActorHealth* actor : ActorsAround(body, attackDistance, attackAngle)) actor->TakeHit(flame);
}

namespace {

using Ombrevo::Kestrune::WeaponType;

const WeaponMaker monsterFire(WeaponType::GodzillaFire, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& stream = object.AddComponent<FireStream>();
    GameObject& mouth = object.AddChild("Flames");
    stream.fx = BuildEffect("flames", mouth);
    for (ParticleSystem* part : mouth.GetComponentsInChildren<ParticleSystem>(true)) part->playOnEnable = false;
    auto& sound = object.AddComponent<AudioSource>();
    sound.clip = MakeSound("fire", 4);
    sound.loop = true;
    sound.playOnWake = false;
    stream.fireSfx = sound;
    return stream;
});

}  // namespace

}  // namespace game
