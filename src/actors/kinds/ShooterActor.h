#pragma once

#include "actors/CombatActorBase.h"

namespace game {

class Pool;
class SimpleWeapon;

// An actor with a gun instead of blows: it approaches its target, stops and shoots.
class ShooterActor : public CombatActorBase {
public:
    // --- Designer's values ---
    Ref<SimpleWeapon> simpleWeapon;           // null: the actor uses the pool and the muzzles below
    std::vector<Ref<Transform>> shootPoints;  // muzzles that are used in turn
    int shootsStart = 0;                      // index of the first muzzle
    Ref<AudioSource> shootSound;
    float shootDistance = 40;          // metres
    Ref<Transform> modelForRotate;     // the part that turns to the target
    float rotateSpeed = 120;           // degrees a second
    bool blockYRot = false;            // turns only to the sides, not up and down
    bool listenAnimationFire = false;  // Shoot only shows the shot; its animation fires

    float shootTimer = 1;           // seconds to the next shot
    bool shootingIsActive = false;  // the target is in range and visible

    void CheckShootingState();  // checks at most five times a second
    void Shoot(Vector3 point);  // called on all devices
    void ShowShot();

    void SetAngelAttackDistance() override;
    void ResetAttackDistance() override;
    bool CanHuntFlyers() const override { return true; }
    std::unique_ptr<IExtendedState> MakeHunting() override;
    void MoveToTarget() override;
    bool WallCheck() override { return SeesWall(); }  // a wall doesn't end the fight
    void Fight() override {}                          // this actor has no blows

    void Wake() override;

    static MethodTable Methods();

protected:
    const char* FightAnimation() const override { return "Shoot"; }

private:
    Ref<Pool> pool;
    float DefautShootDistance = 40, _checkDistanceTimer = 0;
    int shoots = 0;
};

}  // namespace game
