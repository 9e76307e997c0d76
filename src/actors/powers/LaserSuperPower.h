#pragma once

#include "actors/LaserStruct.h"
#include "actors/powers/SuperPowerBase.h"
#include "engine/net/NetworkStream.h"

namespace game {

// Moves one beam onto the target and burns everything along it.
class LaserSuperPower : public SuperPowerBase, public Streamed {
public:
    LaserStruct laser;
    float laserRadius = 0.3f;  // metres

    bool StrikesWithPose() const override { return false; }
    void SwitchActive(bool activate, Transform* target) override;

    void Update() override;
    void Stream(NetworkStream& stream) override;  // always both ends of the beam, so that later values keep their place

protected:
    void Attack() override;
    void OnAttack() override;
    void ShowSwitched(bool on) override;

private:
    Vector3 laserTarget;  // the point where the beam ends now
    Ref<CombatActorBase> targetActor;
    Vector3 syncedlaserStartPos, syncedLaserEndPos;
};

}  // namespace game
