#pragma once

#include <vector>

#include "actors/IMortal.h"
#include "core/GameObjectType.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace engine {
class LineRenderer;
class NavAgent;
}  // namespace engine

namespace game {

class AiNickname;
class CombatActorHealth;
class SimpleWeapon;

// Controls a gunman who acts like a player: the gunman walks about the map, places things of the catalogue and shoots
// at the characters in sight. Ten seconds after his death the gunman starts again at his first place. AiController is
// no combat actor, and removes itself in rooms.
class AiController : public Component, public IMortal {
public:
    // --- Designer's values ---
    ChapterType chapterType = ChapterType::None;  // page of the catalogue from which the gunman places things
    Ref<Transform> eye;
    Ref<Transform> aimConstraintTarget;  // the point at which the arms aim
    Ref<LineRenderer> gravyGunLaser;
    Ref<Transform> laserPoint;
    float checkTargetsRadius = 20;  // metres
    float checkTargetsAngle = 60;   // degrees to each side of straight ahead
    Ref<AiNickname> aiNickname;
    Ref<Transform> inventory;  // parent of the weapons; the gravity gun is the fifth child
    Ref<AudioSource> shootSound;
    AudioClipRef shootClip, spawnClip;

    bool dead = false;

    void Init();  // begins to walk and to look round
    void Pause();
    void Die() override;
    Animator* HitAnimator() const override;
    void ResetToDefault();

    void Wake() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    void Patrol();
    void Aim(bool on);
    Routine Patrolling();
    bool GetRandomNavmeshPoint(Vector3& point) const;
    Routine Spawn();
    bool GetPointForSpawn(Vector3& point) const;
    Routine Place(Vector3 place);
    Quaternion CalculateRotationToCharacter(Vector3 spawnPoint) const;
    Routine ActivateLaser(Vector3 spawnPoint);
    void PlaceAim(Vector3 point, float speed);
    void Hold(int weapon);
    Routine CheckTarget();
    float CalculateAngle(Vector3 point) const;  // degrees, seen from above
    Routine Attack();
    void Shoot();
    void SwitchRagdoll(bool on);
    Routine RespawnLater();

    Ref<CombatActorHealth> health;
    Ref<Animator> animator;
    Ref<NavAgent> meshAgent;
    Ref<Collider> collider;
    std::vector<Ref<Body>> ragdoll;
    Vector3 defaultPosition;
    float aimWeight = 0;  // 0 to 1: how far the arms are raised
    bool spawn = false;   // the gunman is placing things now
    float waitToReset = 0;
    std::vector<Ref<Transform>> inAttackArea;   // characters in the field of view
    std::vector<Ref<Transform>> workedTargets;  // characters that were shot at and are still in view
    Ref<Transform> attackTarget;
    Ref<SimpleWeapon> weapon;
    int amountOfSHoots = 0, shoots = 0;  // shots planned and fired in this attack
    float waitForNextShoot = 0;          // seconds since the last shot; 0: ready to fire
    bool aiming = false;
    RoutineHandle patrol;
    std::vector<Ref<GameObject>> placed;  // things that the gunman has placed, the oldest first
};

}  // namespace game
