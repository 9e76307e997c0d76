#pragma once

#include "engine/render/ParticleSystem.h"
#include "weapons/forms/MorphSpecialWeapon.h"

namespace game {

// Teleports the player to the ground that he looks at, once for each press of the button.
class TheRamTeleport : public MorphSpecialWeapon {
public:
    Ref<AudioSource> _appearSound;
    Ref<ParticleSystem> _disappearFx, _appearFx, _appearTeleportFx;
    Ref<Transform> _teleportFxTransform;  // parent of _appearTeleportFx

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
