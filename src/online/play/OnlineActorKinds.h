#pragma once

#include "engine/anim/Tween.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "online/play/OnlineCombatActorBase.h"

// The kinds of simpler fighters, and what each does differently from CombatActorBase.
namespace game::TarnwickOnline {

class Ally : public CombatActorBase {};

// A fighter who leaps at targets that he cannot reach on foot.
class Enemy : public CombatActorBase {
public:
    Ref<SpriteRenderer> _iconRenderer;  // the face of a picture monster

    void SetCustomData(SpriteRef icon, float scale);  // `scale`: 0 to 1

    void Start() override { StartRoutine(ITryToJump()); }

private:
    Routine ITryToJump();
    bool IsAboveReach(Vector3 point) const;
    void DoJump();
    Routine Fall();

    Tween jumpSequence;
    Vector3 previousPosition;
};

// Shoots from afar.
class ShooterActor : public CombatActorBase {
public:
    std::string toiletBulletPrefab = "ToiletBullet";
    Ref<Transform> shootPoint;
    std::vector<Ref<Transform>> _additionalShootPoint;
    bool _shootSpray = false;  // three quick shots in place of one from each muzzle
    float shootDistance = 40;

    void RPCActorShoot(Vector3 direction, Vector3 point);

    static MethodTable Methods();

protected:
    const char* FightAnimation() const override { return "Shoot"; }
    bool Hits(const Transform& target) const override;
    void Attack() override;
    float NextPause() const override;  // random, so that several shooters do not fire in time

private:
    Routine Shoot();
    void ShootFrom(const Transform& muzzle);
};

// A fighter who burns his target with a beam that follows it.
class Stalker : public CombatActorBase {
public:
    Ref<LineRenderer> laser;
    Ref<Transform> laserStart, hitEffect;
    float _laserEndSpeed = 10;

    void AimAt(int target);  // `target` is the view of the one who is burnt; 0: nobody

    void LateUpdate() override;

    static MethodTable Methods();

protected:
    const char* FightAnimation() const override { return "Glare"; }
    bool Hits(const Transform& target) const override;
    void Attack() override;
    void StopAttack() override;

private:
    Ref<Transform> burnt;  // the target of the beam, the same on all devices
    int told = 0;
    Vector3 aim;
};

// The bullet of a ShooterActor. If the player whose device moves it leaves, the next controller removes it.
class ToiletBullet : public Component, public Streamed {
public:
    float speed = 14, _triggerRadius = 0.2f;
    Ref<GameObject> boomFx, model;
    Ref<CombatActorBase> _myActor;

    void Burst();  // called on all devices
    void Vanish();

    void Stream(NetworkStream& stream) override;

    void Start() override;
    void Update() override;

    static MethodTable Methods();

private:
    bool Meet(Collider& other);
    void End();

    bool _active = true;
    double born = 0;
    Vector3 _netPosition;
    Quaternion _netRotation;
};

}  // namespace game::TarnwickOnline
