#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"
#include "engine/math/Vector.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "weapons/kit/AudioManagerService.h"

namespace engine {
class MeshRenderer;
class ParticleSystem;
}  // namespace engine

// The attachments of weapons. Each kind has an abstract class, which weapons, characters and displays use, and one
// implementation.
namespace game::Ombrevo::Kestrune {

class ScopeBehaviour : public Component {
public:
    virtual float GetMultiplierMouseSensitivity() const = 0;
    virtual float GetMultiplierSpread() const = 0;
    virtual Vector3 GetOffsetAimingLocation() const = 0;
    virtual Vector3 GetOffsetAimingRotation() const = 0;
    virtual float GetFieldOfViewMultiplierAim() const = 0;
    virtual float GetFieldOfViewMultiplierAimWeapon() const = 0;
    virtual SpriteRef GetSprite() const = 0;
    virtual float GetSwayMultiplier() const = 0;
    virtual void OnAim() = 0;
    virtual void OnAimStop() = 0;
};

// The sights of a weapon. The lens is transparent only while the player aims.
class Scope : public ScopeBehaviour {
public:
    float multiplierMouseSensitivity = 0.8f;  // while aiming
    float multiplierSpread = 0.1f;
    SpriteRef sprite;
    float swayMultiplier = 1;
    Vector3 offsetAimingLocation, offsetAimingRotation;  // move the sights in front of the eye
    float fieldOfViewMultiplierAim = 0.9f, fieldOfViewMultiplierAimWeapon = 0.7f;
    int materialIndex = 3;  // index of the lens's material
    MaterialRef materialHidden;

    float GetMultiplierMouseSensitivity() const override { return multiplierMouseSensitivity; }
    float GetMultiplierSpread() const override { return multiplierSpread; }
    Vector3 GetOffsetAimingLocation() const override { return offsetAimingLocation; }
    Vector3 GetOffsetAimingRotation() const override { return offsetAimingRotation; }
    float GetFieldOfViewMultiplierAim() const override { return fieldOfViewMultiplierAim; }
    float GetFieldOfViewMultiplierAimWeapon() const override { return fieldOfViewMultiplierAimWeapon; }
    SpriteRef GetSprite() const override { return sprite; }
    float GetSwayMultiplier() const override { return swayMultiplier; }
    void OnAim() override { ShowLens(materialDefault); }
    void OnAimStop() override { ShowLens(materialHidden); }

    void Wake() override;
    void Start() override { OnAimStop(); }

private:
    void ShowLens(const MaterialRef& material);

    Ref<MeshRenderer> meshRenderer;
    MaterialRef materialDefault;
};

class MagazineBehaviour : public Component {
public:
    virtual int GetAmmunitionTotal() const = 0;
    virtual SpriteRef GetSprite() const = 0;
};

// A magazine; it determines how many rounds a weapon holds.
class Magazine : public MagazineBehaviour {
public:
    int ammunitionTotal = 10;
    SpriteRef sprite;

    int GetAmmunitionTotal() const override { return ammunitionTotal; }
    SpriteRef GetSprite() const override { return sprite; }
};

class MuzzleBehaviour : public Component {
public:
    virtual Transform* GetSocket() const = 0;
    virtual SpriteRef GetSprite() const = 0;
    virtual AudioClipRef GetAudioClipFire() const = 0;
    virtual ParticleSystem* GetParticlesFire() const = 0;
    virtual int GetParticlesFireCount() const = 0;
    virtual Light* GetFlashLight() const = 0;
    virtual float GetFlashLightDuration() const = 0;
    virtual void Effect() = 0;
};

// The end of the barrel, with the flash, the light and the sound of a shot.
class Muzzle : public MuzzleBehaviour {
public:
    Ref<Transform> socket;
    SpriteRef sprite;
    AudioClipRef audioClipFire;
    Ref<GameObject> prefabFlashParticles;
    int flashParticlesCount = 5;
    Ref<GameObject> prefabFlashLight;
    float flashLightDuration = 0.05f;  // seconds
    Vector3 flashLightOffset;

    Transform* GetSocket() const override { return socket.Get(); }
    SpriteRef GetSprite() const override { return sprite; }
    AudioClipRef GetAudioClipFire() const override { return audioClipFire; }
    ParticleSystem* GetParticlesFire() const override { return particles.Get(); }
    int GetParticlesFireCount() const override { return flashParticlesCount; }
    Light* GetFlashLight() const override { return flashLight.Get(); }
    float GetFlashLightDuration() const override { return flashLightDuration; }
    void Effect() override;

    void Wake() override;
    void OnDisable() override;

private:
    Routine SwitchLightOff();

    Ref<ParticleSystem> particles;
    Ref<Light> flashLight;
};

class LaserBehaviour : public Component {
public:
    virtual SpriteRef GetSprite() const = 0;
    virtual bool GetTurnOffWhileRunning() const = 0;
    virtual bool GetTurnOffWhileAiming() const = 0;
    virtual void Toggle() = 0;
    virtual void Reapply() = 0;  // shows the laser if it is switched on
    virtual void Hide() = 0;
};

// A laser beam that ends at the first thing in its way.
class Laser : public LaserBehaviour {
public:
    SpriteRef sprite;
    bool active = true;
    bool turnOffWhileRunning = true, turnOffWhileAiming = true;
    AudioClipRef toggleClip;
    AudioSettings toggleAudioSettings;
    Ref<Transform> laserTransform;
    float beamThickness = 1.2f;
    float beamMaxDistance = 500;  // metres

    SpriteRef GetSprite() const override { return sprite; }
    bool GetTurnOffWhileRunning() const override { return turnOffWhileRunning; }
    bool GetTurnOffWhileAiming() const override { return turnOffWhileAiming; }
    void Toggle() override;
    void Reapply() override;
    void Hide() override;

    void Wake() override;
    void Update() override;

private:
    Ref<Transform> beamParent;
};

class GripBehaviour : public Component {
public:
    virtual SpriteRef GetSprite() const = 0;
};

// A grip that is only visible and has no effect. No scene of the game has this component.
class Grip : public GripBehaviour {
public:
    SpriteRef sprite;

    SpriteRef GetSprite() const override { return sprite; }
};

}  // namespace game::Ombrevo::Kestrune
