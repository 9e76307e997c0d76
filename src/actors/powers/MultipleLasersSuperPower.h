#pragma once

#include "actors/LaserStruct.h"
#include "actors/powers/SuperPowerBase.h"

namespace game {

// Burns the nearest enemy with several beams that meet in one point, which follows the enemy. The power looks for
// targets itself, and ends when there are none.
class MultipleLasersSuperPower : public SuperPowerBase {
public:
    // --- Designer's values ---
    std::vector<LaserStruct> _lasers;
    float _attackRadius = 10;    // metres
    float _laserMoveSpeed = 30;  // metres a second that the point moves, multiplied by the number of beams
    Ref<AudioSource> _attackSound;

    bool HasTargetsToAttack() override;
    bool StrikesWithPose() const override { return false; }
    void SwitchActive(bool activate, Transform* target) override;

    void Update() override;

protected:
    void Attack() override {}
    void ShowSwitched(bool on) override;

private:
    void CombatTick();
    Transform* FindTarget() const;
    Vector3 GetTargetCenterPos() const;
    void EnableLaser();
    void DeactivateLaser();
    void UpdateLaserPosition();
    void AttackCurrentTarget();
    void DealDamage();
    void Finish();

    double _attackTimeStart = 0;  // real seconds
    float _currentAttackDelay = 0;
    Ref<Transform> _currentTargetTransform, _previousTarget;
    Vector3 _aimOffsetFromTargetPos;
    Vector3 _laserTarget;  // the point where the beams meet
};

}  // namespace game
