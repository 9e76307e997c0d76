#include "actors/kinds/AiController.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/SimpleWeapon.h"
#include "actors/kinds/AiNickname.h"
#include "catalogue/GameObjectManager.h"
#include "content/SaveObject.h"
#include "core/GameStatus.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/nav/NavAgent.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/LineRenderer.h"
#include "scene/PauseManager.h"
#include "vehicles/ai/AIPath.h"
#include "world/MapBarrier.h"

namespace game {

constexpr int GravityGun = 4;             // index among the gunman's weapons
constexpr size_t MostPlaced = 12;         // placed things that stay on the map; older ones are removed
constexpr Vector3 targetOffest{0, 1, 0};  // from a character's feet to the point to aim at

// --- Life ---

void AiController::Wake() {
    defaultPosition = transform.Position();
    health = GetComponent<CombatActorHealth>();
    meshAgent = GetComponent<NavAgent>();
    animator = GetComponent<Animator>();
    collider = GetComponent<Collider>();
    for (Body* body : GetComponentsInChildren<Body>(true))
        if (body->Layer() == Layer::Ragdoll) ragdoll.emplace_back(body);
}

void AiController::OnDestroy() {
    if (aimConstraintTarget) Destroy(aimConstraintTarget->gameObject);
}

void AiController::Start() {
    if (GameStatus::IsOnline()) return Destroy(gameObject);  // the other devices would not see the gunman
    if (aimConstraintTarget)
        aimConstraintTarget->SetParent(nullptr);  // as a child, the target would turn with the gunman
    if (!*PauseManager::paused) Init();
}

void AiController::Init() {
    if (dead) return;
    if (animator) animator->SetTrigger("loco");
    Patrol();
    StartRoutine(CheckTarget());
}

void AiController::Pause() {
    if (gravyGunLaser) gravyGunLaser->gameObject.SetActive(false);
    if (meshAgent && meshAgent->Enabled()) meshAgent->SetDestination(transform.Position());
}

Animator* AiController::HitAnimator() const { return animator.Get(); }

void AiController::SwitchRagdoll(bool on) {
    for (const auto& body : ragdoll)
        if (body) body->SetKinematic(!on);
}

void AiController::Die() {
    if (dead) return;
    dead = true;
    spawn = false;
    Aim(false);
    aimWeight = 0;
    attackTarget = {};
    StopAllRoutines();
    if (gravyGunLaser) gravyGunLaser->gameObject.SetActive(false);
    if (meshAgent) meshAgent->SetEnabled(false);
    if (animator) animator->SetEnabled(false);
    if (collider) collider->SetEnabled(false);
    if (aiNickname) aiNickname->gameObject.SetActive(false);
    SwitchRagdoll(true);
    StartRoutine(RespawnLater());
}

Routine AiController::RespawnLater() {
    co_await Seconds(10);
    ResetToDefault();
}

void AiController::ResetToDefault() {
    dead = false;
    shoots = 0;
    waitForNextShoot = 0;
    workedTargets.clear();
    inAttackArea.clear();
    SwitchRagdoll(false);
    transform.SetPosition(defaultPosition);
    if (aiNickname) aiNickname->gameObject.SetActive(true);
    if (animator) animator->SetEnabled(true);
    if (health) health->currentHp = health->maxHP;
    if (collider) collider->SetEnabled(true);
    Init();
}

// --- Every frame ---

void AiController::Update() {
    if (dead || !meshAgent || !animator) return;
    const float speed = meshAgent->Velocity().Length();
    animator->SetFloat("Blend", speed / std::max(meshAgent->speed, 0.1f), 0.05f, Time().Delta());
    aimWeight = Math::MoveTowards(aimWeight, aiming ? 1 : 0, 5 * Time().RealDelta());
    if (aimConstraintTarget) {
        const Vector3 way = aimConstraintTarget->Position() - transform.Position();
        if (aiming && CalculateAngle(aimConstraintTarget->Position()) > 40)
            transform.SetRotation(Quaternion::Slerp(transform.Rotation(), Quaternion::LookRotation(way.WithY(0)),
                                                    5 * Time().RealDelta()));
        // The right arm points at the target.
        const Transform* shoulder = animator->GetBone(HumanBone::RightUpperArm);
        const Vector3 along =
            (aimConstraintTarget->Position() - (shoulder ? shoulder->Position() : transform.Position())).Normalized();
        if (shoulder) animator->rightHand.position = shoulder->Position() + along * 0.45f;
        animator->rightHand.rotation = Quaternion::LookRotation(along);
        animator->rightHand.positionWeight = animator->rightHand.rotationWeight = aimWeight;
        animator->look.position = aimConstraintTarget->Position();
        animator->look.weight = aimWeight * 0.7f;
    }
    // A gunman who is stuck chooses a new way.
    if (attackTarget || spawn || speed > 0.1f) return;
    waitToReset += Time().Delta();
    if (waitToReset < 3) return;
    waitToReset = 0;
    StopAllRoutines();
    if (!meshAgent->IsOnMesh())  // something was placed on the gunman's position
        if (const auto free = Navigation().Nearest(transform.Position(), 10)) meshAgent->Warp(*free);
    Patrol();
    StartRoutine(CheckTarget());
}

void AiController::LateUpdate() {
    if (gravyGunLaser && laserPoint && gravyGunLaser->points.size() == 2)
        gravyGunLaser->points[0] = laserPoint->Position();
}

void AiController::PlaceAim(Vector3 point, float speed) {
    aimConstraintTarget->SetPosition(
        Vector3::MoveTowards(aimConstraintTarget->Position(), point, speed * Time().RealDelta()));
}

void AiController::Aim(bool on) {
    aiming = on;
    if (animator) animator->SetBool("Aiming", on);
}

void AiController::Hold(int weapon) {
    for (int i = 0; i < inventory->ChildCount(); ++i) inventory->Child(i).gameObject.SetActive(i == weapon);
}

float AiController::CalculateAngle(Vector3 point) const {
    return Vector3::Angle(transform.Forward(), (point - transform.Position()).WithY(0));
}

// --- Building ---

// Starts the patrol anew, so that there is only one at a time.
void AiController::Patrol() {
    patrol.Stop();
    patrol = StartRoutine(Patrolling());
}

Routine AiController::Patrolling() {
    Aim(false);
    Hold(GravityGun);
    meshAgent->SetEnabled(true);
    while (!attackTarget) {
        Vector3 goal;
        if (!GetRandomNavmeshPoint(goal)) {
            co_await Seconds(1);
            continue;
        }
        meshAgent->SetDestination(goal);
        while (Vector3::Distance(transform.Position(), goal) > std::max(2 * meshAgent->stoppingDistance, 0.5f))
            co_await NextFrame();
        if (!attackTarget) co_await Spawn();
    }
}

bool AiController::GetRandomNavmeshPoint(Vector3& point) const {
    for (int i = 0; i < 50; ++i) {
        const auto place = Navigation().Nearest(transform.Position() + Random().InUnitSphere() * 50, 5);
        if (!place) continue;
        point = *place;
        return true;
    }
    return false;
}

bool AiController::GetPointForSpawn(Vector3& point) const {
    const Vector3 wish =
        transform.Position() + transform.Forward() * Random().Range(4.0f, 15.0f) + Random().InUnitSphere() * 5;
    const RaycastHit hit =
        Physics().Raycast({eye->Position(), wish - eye->Position()}, INFINITY, Layer::Mask(Layer::Default));
    const auto place = Navigation().Nearest(hit ? hit.point : wish, 5);
    if (place) point = *place;
    return bool(place);
}

// Things on the way of computer drivers would stop their cars.
static bool IsOnWayOfCars(Vector3 place) {
    constexpr float clear = 7;  // metres round each waypoint; these are some 8 m apart
    return std::ranges::any_of(*Trundor::AIPath::AIPaths, [&](const auto& path) {
        return path && std::ranges::any_of(path->Waypoints, [&](const auto& point) {
                   return Vector3::Distance(point.position(), place) < clear;
               });
    });
}

Routine AiController::Spawn() {
    spawn = true;
    Aim(true);
    std::vector<Vector3> batch;
    for (int left = Random().Range(1, 4); left > 0; --left) {
        Vector3 place;
        bool free = false;
        for (int i = 0; i < 100 && !free; ++i)
            free = GetPointForSpawn(place) && !IsOnWayOfCars(place) &&
                   std::ranges::none_of(batch, [&](Vector3 other) { return Vector3::Distance(place, other) < 3; });
        if (!free) {
            Aim(bool(attackTarget));
            spawn = false;
            co_return;
        }
        while (Vector3::Distance(aimConstraintTarget->Position(), place) > 0.5f) {
            if (!attackTarget) PlaceAim(place, 20);
            co_await NextFrame();
        }
        if (!*PauseManager::paused) {
            if (animator) animator->SetTrigger("Fire");
            if (shootSound) shootSound->PlayOneShot(spawnClip);
            co_await Place(place);
            batch.push_back(place);
        }
        co_await Seconds(Random().Range(0.5f, 1.0f));
    }
    co_await Seconds(Random().Range(0.5f, 1.0f));
    Aim(bool(attackTarget));
    spawn = false;
}

Routine AiController::Place(Vector3 place) {
    auto* registry = GameObjectManager::Instance();
    if (!registry) co_return;
    auto request = registry->GetRandomFromChapter(chapterType);
    while (!request.IsDone()) co_await NextFrame();
    StartRoutine(ActivateLaser(place));
    const Ref<GameObject> original(request.Result());
    if (!original) {
        LoggerHelper::LogError("[AiController] Spawn() no prefab");
        co_return;
    }
    auto spawning = registry->SpawnNewObject(original, place, CalculateRotationToCharacter(place), false, false);
    while (!spawning.IsDone()) co_await NextFrame();
    GameObject* made = spawning.Result();
    if (!made) co_return;
    if (auto* actor = made->GetComponent<CombatActorBase>()) {
        actor->MarkForActivationOnStart();
        actor->Activate();
    }
    Destroy(made->GetComponent<SaveObject>());
    std::erase_if(placed, [](const auto& thing) { return !thing; });
    placed.emplace_back(made);
    if (placed.size() <= MostPlaced) co_return;
    Destroy(placed.front().Get());
    placed.erase(placed.begin());
}

Quaternion AiController::CalculateRotationToCharacter(Vector3 spawnPoint) const {
    return Quaternion::Euler(0, Quaternion::LookRotation(transform.Position() - spawnPoint).EulerAngles().y, 0);
}

Routine AiController::ActivateLaser(Vector3 spawnPoint) {
    if (!gravyGunLaser) co_return;
    gravyGunLaser->points = {laserPoint->Position(), spawnPoint};
    gravyGunLaser->gameObject.SetActive(true);
    co_await Seconds(0.2f);
    gravyGunLaser->gameObject.SetActive(false);
}

// --- Fighting ---

Routine AiController::CheckTarget() {
    while (!dead) {
        inAttackArea.clear();
        for (Collider* near :
             Physics().OverlapSphere(transform.Position(), checkTargetsRadius, Layer::Mask(Layer::Character)))
            if (!near->transform.IsChildOf(transform) && CalculateAngle(near->transform.Position()) < checkTargetsAngle)
                inAttackArea.emplace_back(near->transform);
        const auto sees = [this](const Ref<Transform>& each) { return std::ranges::count(inAttackArea, each) > 0; };
        if (!attackTarget && !inAttackArea.empty()) {
            const Ref<Transform> seen = Random().Pick(inAttackArea);
            if (!std::ranges::count(workedTargets, seen) &&
                !FindWall(eye->Position(), seen->Position() + targetOffest)) {
                attackTarget = seen;
                StartRoutine(Attack());
            }
        }
        if (attackTarget && !sees(attackTarget)) attackTarget = {};
        std::erase_if(workedTargets, [this](const Ref<Transform>& each) {
            return !each || Vector3::Distance(transform.Position(), each->Position()) > checkTargetsRadius ||
                   Vector3::Angle(transform.Forward(), each->Position() - transform.Position()) > checkTargetsAngle;
        });
        co_await Seconds(0.1f);
    }
}

Routine AiController::Attack() {
    if (!spawn) patrol.Stop();  // a gunman who is placing things finishes that first
    shoots = 0;
    waitForNextShoot = 0;
    amountOfSHoots = Random().Range(2, 4);
    if (meshAgent->Enabled()) meshAgent->SetDestination(transform.Position());
    int gun = GravityGun;
    while (gun == GravityGun) gun = Random().Range(0, inventory->ChildCount());
    Hold(gun);
    weapon = inventory->Child(gun).gameObject.GetComponentInChildren<SimpleWeapon>(true);
    Aim(true);
    while (attackTarget && weapon && shoots < amountOfSHoots) {
        const Vector3 aim = attackTarget->Position() + targetOffest;
        PlaceAim(aim, 30);
        if (Vector3::Distance(aimConstraintTarget->Position(), aim) < 0.1f && aimWeight >= 0.98f) Shoot();
        co_await NextFrame();
    }
    if (attackTarget) workedTargets.push_back(attackTarget);
    attackTarget = {};
    if (spawn)
        Hold(GravityGun);
    else
        Patrol();
}

void AiController::Shoot() {
    if (waitForNextShoot > 0) {
        waitForNextShoot += Time().Delta();
        if (waitForNextShoot >= weapon->ratio) waitForNextShoot = 0;
        return;
    }
    if (shootSound) shootSound->PlayOneShot(shootClip);
    if (!*PauseManager::paused) weapon->Fire(aimConstraintTarget->Position());
    waitForNextShoot = Time().Delta();
    ++shoots;
}

}  // namespace game
