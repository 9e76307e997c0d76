#pragma once

#include "engine/render/ParticleSystem.h"
#include "weapons/Weapon.h"

namespace game {

// Breathes fire while the fire button is held, and hurts actors in front of the player twice a second.
class FireStream : public Ombrevo::Kestrune::Weapon {
public:
    Ref<ParticleSystem> fx;
    Ref<AudioSource> fireSfx;
    float attackDistance = 4.5f;  // metres
    float attackAngle = 45;       // degrees to either side
    float damageInterval = 0.5f;  // real seconds
    float sfxFadeTimer = 1;
    float sfxDefaultVolume = 1;

    void Fire(float spreadMultiplier = 1) override;
    void DealDamage();

    void LateUpdate() override;

private:
    void ShowStream(bool on);
    void FadeSound();

    bool shownFx = false;
    double lastDamageTime = -1;
    bool buttonWasPressed = false;
    bool fadeOutSfx = false;
    double startSfxFadeTime = 0;
    float sfxVolume = 1;  // volume at the moment when the button was released
};

}  // namespace game
