#pragma once

#include <vector>

#include "engine/anim/Tween.h"
#include "engine/base/Component.h"

namespace game {

// Animates an arm at the player's side: it sways, and recoils when it shoots.
class OmniTentacleAnimation : public Component {
public:
    std::vector<Vector3> _idlePositions;  // the two ends of the swaying
    std::vector<float> _idleYRotations;   // degrees
    float _power = 1, _animSpeed = 1;
    float _shootDelay = 0;  // seconds
    float _zLocalOffset = -0.4f, _xLocalRotation = -2, _yLocalRotation = -4;
    float _animDuration = 0.3f;

    void PlayShootAnimation();
    void PlayIdleAnimation() { MoveToStartPositions_Idle(); }
    void MoveToStartPositions_Idle();

    void OnDisable() override;

private:
    Quaternion Turned(float yaw) const;
    void Sway();

    Vector3 _defaultLocalPosition, _defaultRotation;
};

// The recoil of a weapon's model, called by events of its clips. No scene of the game has this component.
class WeaponShootAnimation : public Component {
public:
    float _power = 1, _animSpeed = 1;
    float _zLocalOffset = -0.1f, _xLocalRotation = -2;
    float _animDuration = 0.3f;

    void PlayAnimation();

    void Start() override;

    static MethodTable Methods();

private:
    Vector3 _defaultLocalPosition, _defaultRotation;
};

}  // namespace game
