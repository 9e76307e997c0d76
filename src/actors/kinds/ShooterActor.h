#pragma once

#include "actors/CombatActorBase.h"

namespace game {

class Pool;
class SimpleWeapon;

// An actor with a gun. It has no blows: it goes near enough, stops and shoots.
class ShooterActor : public CombatActorBase {
public:
    // --- Designer's values ---
    Ref<SimpleWeapon> simpleWeapon;           // null: it shoots from its own pool
    std::vector<Ref<Transform>> shootPoints;  // the muzzles of its own pool, used in turn
    int shootsStart = 0;                      // beginning with this one
    Ref<AudioSource> shootSound;
    float shootDistance = 40;          // metres
    Ref<Transform> modelForRotate;     // the part that turns to the target
    float rotateSpeed = 120;           // degrees a second
    bool blockYRot = false;            // it aims only to the sides
    bool listenAnimationFire = false;  // only shows the shot; its animation fires

    float shootTimer = 1;           // seconds to the next shot
    bool shootingIsActive = false;  // the target is in range and in sight

    void CheckShootingState();  // at most five times a second
    void Shoot(Vector3 point);  // on all devices
    void ShowShot();

    void SetAngelAttackDistance() override;
    void ResetAttackDistance() override;
    bool CanHuntFlyers() const override { return true; }
    std::unique_ptr<IExtendedState> MakeHunting() override;
    void MoveToTarget() override;
    bool WallCheck() override { return SeesWall(); }  // it leaves a fight alone
    void Fight() override {}                          // it has no blows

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
