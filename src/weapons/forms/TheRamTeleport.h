#pragma once

#include "engine/render/ParticleSystem.h"
#include "weapons/forms/MorphSpecialWeapon.h"

namespace game {

// Takes the player to the ground that he looks at: once a press.
class TheRamTeleport : public MorphSpecialWeapon {
public:
    Ref<AudioSource> _appearSound;
    Ref<ParticleSystem> _disappearFx, _appearFx, _appearTeleportFx;
    Ref<Transform> _teleportFxTransform;  // holds the last one

    void Shoot() override;

    void OnEnable() override { TakeButton(1, false); }
    void OnDisable() override { _buttonWasPressed = false; }
    void Start() override;
    void Update() override;

private:
    Routine Teleport(Vector3 target);

    RoutineHandle teleport;
    bool _buttonWasPressed = false;
    Vector3 _fxLocalPos;
};

}  // namespace game
