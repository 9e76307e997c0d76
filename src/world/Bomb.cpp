#include "world/Bomb.h"

#include <algorithm>

#include "actors/BotHit.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/RoomRules.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/base/Routine.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/arena/SoccerBall.h"
#include "modes/party/IDamagable.h"
#include "online/session/Authority.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_PlayerHealthManagerBase.h"
#include "player/CharacterHealth.h"
#include "vehicles/CarController.h"
#include "weapons/Character.h"
#include "weapons/IPoolObject.h"
#include "weapons/MyRope.h"
#include "world/Balloon.h"
#include "world/Steam.h"

namespace game {

namespace {

// What is light flies off no faster than this, metres a second: an arm weighs little, and takes the push of a body.
constexpr float fastest = 15;

// The limbs of somebody who has not fallen go with him.
bool IsOnHisFeet(const Collider& limb) {
    const auto* ragdoll = limb.GetComponentInParent<Tessiq::Flomerant::Scripts::Charachter::QelRagdoll>();
    return ragdoll && !ragdoll->IsRagdolled();
}

}  // namespace

// --- Until it goes off ---

void Bomb::Start() {
    rb = GetComponent<Body>();
    igo = GetComponent<InteractableGravyObject>();
    StartRoutine(StartUp());
}

Routine Bomb::StartUp() {
    if (rotateOnFall) {
        // It settles first.
        rotateOnFall = false;
        co_await Seconds(1);
        rotateOnFall = true;
    }
    if (explodeOnStart) Explosion(Vector3::Up);
}

void Bomb::Update() {
    if (!rotateOnFall || !igo || igo->holded || !rb || rb->Velocity().Length() <= 1) return;
    transform.SetForward(Vector3::MoveTowards(transform.Forward(), rb->Velocity(), 30 * Time().Delta()));
}

void Bomb::OnCollisionEnter(const Collision& collision) {
    const Vector3 normal = collision.contacts.empty() ? Vector3::Up : collision.contacts.back().normal;
    if (normal.y > 0.6f && igo && igo->ropes.empty() && rotateOnFall && rb) rb->SetKinematic(true);  // it sticks
    const bool rockets = Tag() == "Rocket" && collision.Object().Tag() == "Rocket";
    if (collision.impulse.Length() >= maxForceCollision && !rockets) Explosion(normal);
}

void Bomb::Activate() {
    if (model) model->SetActive(true);
    for (const auto& collider : colliders)
        if (collider) collider->SetEnabled(true);
    // As new: a pooled bomb has been through all this before.
    active = burned = false;
    burnHp = health = 50;
    fireWait = 0;
}

// --- The blast ---

void Bomb::Explosion(Vector3 normal) {
    if (blast.IsRunning()) return;
    if (model) model->SetActive(false);
    for (const auto& collider : colliders)
        if (collider) collider->SetEnabled(false);
    if (gameObject.ActiveInHierarchy()) blast = StartRoutine(CastExplosive(normal));
}

void Bomb::BeginBlast(Vector3 normal) {
    workedColliders.clear();
    workedSoccerBalls.clear();
    workedBodies.clear();
    startRadius = 0;
    active = true;
    if (explosive) {
        Transform& picture = explosive->GetTransform();
        picture.SetParent(nullptr);
        explosive->SetActive(false);
        picture.SetLocalScale(Vector3::One * _explosionFxMult);
        picture.SetPose(transform.Position(), Quaternion::LookRotation(normal));
        explosive->SetActive(true);
    }
    if (!igo) return;
    for (const auto& rope : igo->ropes)
        if (rope) Destroy(rope->gameObject);
}

Routine Bomb::CastExplosive(Vector3 normal) {
    BeginBlast(normal);
    while (true) {
        startRadius = explosiveSpeed > 0
                          ? Math::MoveTowards(startRadius, explosiveRadius, explosiveSpeed * Time().Delta())
                          : explosiveRadius;
        ApplySoccerExplosion(explosiveRadius);
        std::vector<Ref<Body>> pushed;
        const uint32_t layers = Layer::Mask(Layer::GravyGunObject, Layer::Enemy, Layer::Character, Layer::Ragdoll);
        for (Collider* reached : Physics().OverlapSphere(transform.Position(), startRadius, layers))
            if (!IsSpared(*reached)) Reach(*reached, pushed);
        if (explosionForce != 0)
            for (const auto& body : pushed)
                if (body) Push(*body);
        if (startRadius >= explosiveRadius) break;
        co_await NextFrame();
    }
    if (auto* pooled = GetComponent<IPoolObject>())
        pooled->OnDie();
    else if (destroyAfterExplode)
        Destroy(gameObject);
}

void Bomb::Push(Body& body) {
    if (std::find(workedBodies.begin(), workedBodies.end(), Ref<Body>(body)) != workedBodies.end()) return;
    workedBodies.push_back(body);
    body.SetKinematic(false);
    body.AddExplosionForce(std::min(explosionForce, body.Mass() * fastest), transform.Position(), explosiveRadius, 0.5f,
                           ForceMode::Impulse);
}

bool Bomb::IsSpared(const Collider& collider) const {
    const auto isBelow = [&](const Transform& other) { return collider.transform.IsChildOf(other); };
    return std::any_of(workedColliders.begin(), workedColliders.end(),
                       [&](const auto& worked) { return worked && isBelow(worked->transform); }) ||
           std::any_of(ignoreForExplosion.begin(), ignoreForExplosion.end(),
                       [&](const auto& ignored) { return ignored && isBelow(*ignored); });
}

void Bomb::Reach(Collider& collider, std::vector<Ref<Body>>& pushed) {
    const int layer = collider.Layer();
    const std::string& tag = collider.Tag();
    if (layer == Layer::Enemy || layer == Layer::GravyGunObject) {
        if (tag == "Enemy" || tag == "Allies" || tag == "Animal") {
            if (!HitActor(collider, pushed)) return;
        } else if (tag != "Buildings") {
            HitObject(collider);
        }
    }
    if (layer == Layer::Ragdoll) {
        if (IsOnHisFeet(collider)) return;
        if (Body* body = collider.GetBody()) pushed.push_back(body);
    }
    if (layer == Layer::Character) HitPlayer(collider);
    if (layer == Layer::GravyGunObject)
        if (auto* fragile = collider.GetComponentInParent<IDamagable>())
            fragile->TakeDamageAtPoint(damage, collider.transform.Position());
    workedColliders.push_back(collider);
}

// Answers false for an actor that the blast looks at again.
bool Bomb::HitActor(Collider& collider, std::vector<Ref<Body>>& pushed) {
    auto* actor = collider.GetComponentInParent<CombatActorBase>();
    if (!actor) return true;
    if (actor->manikin) return false;
    if (tsarBomb) {
        actor->Die(true, false, true);
        return false;
    }
    if (IsOnline() && DecidesFor(gameObject)) CreditHit(*actor);
    if (actor->health) actor->health->TakeDamage(damage, true);
    auto* object = actor->interactableGravyObject.Get();
    const auto* ragdoll = object ? object->qelRagdoll.Get() : nullptr;
    if (!ragdoll) {
        if (collider.GetBody()) pushed.push_back(collider.GetBody());
    } else if (explosionForce != 0) {
        object->ActivatRagdollFromBomb();
        const auto& limbs = ragdoll->rigidBodies;
        if (ragdoll->IsRagdolled()) pushed.insert(pushed.end(), limbs.begin(), limbs.end());
    }
    return true;
}

// In a room the blast counts for the player whose bomb it is.
void Bomb::CreditHit(const CombatActorBase& actor) const {
    const NetPlayer* player = NetPlayer::Instance();
    const bool mate = player && player->Team == actor.Team;
    if (mate && IsTeamShooter()) return;
    const int kills = (mate ? 0 : 1) + (IsKillOrDie() ? 1 : 0);
    if (kills > 0) TarnwickOnline::bl_Extensions::PostKill(Realtime().Me(), kills);
}

void Bomb::HitObject(Collider& collider) {
    const std::string& tag = collider.Tag();
    if (tag == "Bomb" || tag == "Bombs") {
        auto* other = collider.GetComponentInParent<Bomb>();
        if (other && other != this) other->Explosion(Vector3::Up);
    } else if (tag == "Balloon") {
        if (auto* balloon = collider.GetComponentInParent<Balloon>()) balloon->Pop();
    } else if (DecidesFor(gameObject)) {
        Component* vehicle = collider.GetComponentInParent<Trundor::CarController>();
        if (!vehicle) vehicle = collider.GetComponentInParent<FlyController>();
        CustomGameplayTools::InvokeActionForAllGameTypes("Damage", vehicle, {9999.0f});
    }
}

void Bomb::HitPlayer(Collider& collider) {
    if (!IsOnline()) {
        const auto player = Ombrevo::Kestrune::Character::Instance();
        if (player && player->characterHealth && !player->IsInsideShield())
            player->characterHealth->TakeDamage(damage, &gameObject);
        return;
    }
    auto* hit = collider.GetComponentInParent<TarnwickOnline::bl_PlayerHealthManagerBase>();
    if (!hit || !DecidesFor(gameObject)) return;
    hit->DoDamage(BotHit("Bomb", int(damage)), &gameObject);
}

void Bomb::ApplySoccerExplosion(float radius) {
    if (radius <= 0 || explosionForce <= 0) return;
    for (auto* ball : FindComponents<SoccerBall>()) TryApplySoccerExplosion(*ball);
}

void Bomb::TryApplySoccerExplosion(SoccerBall& ball) {
    if (std::find(workedSoccerBalls.begin(), workedSoccerBalls.end(), Ref<SoccerBall>(ball)) != workedSoccerBalls.end())
        return;
    if (!ball.IsInsideExplosionRadius(transform.Position(), explosiveRadius)) return;
    workedSoccerBalls.push_back(ball);
    ball.ApplyExplosionForce(transform.Position(), explosiveRadius, explosionForce, 0.5f);
}

// --- Fire ---

void Bomb::Burn() {
    if (burnHp > 0) --burnHp;
    if (burned || burnHp > 0) return;
    burned = true;
    if (fireFx) fireFx->SetActive(true);
    StartRoutine(BurnDown());
}

Routine Bomb::BurnDown() {
    while (burned) {
        if (burnable) health -= 10;
        if (health <= 0) Explosion(transform.Up());
        co_await Seconds(0.5f);
        fireWait += 0.5f;
        if (fireWait < 5) continue;
        if (PutOutFire()) {
            co_await NextFrame();
            co_return;
        }
        fireWait = 0;
    }
    if (fireFx) fireFx->SetActive(false);
}

bool Bomb::PutOutFire() {
    if (!Physics().OverlapSphere(transform.Position(), 1, Layer::Mask(Layer::FireField)).empty()) return false;
    burned = false;
    fireWait = 0;
    burnHp = 50;
    if (fireFx) TurnToSteam(*fireFx, steamFx);
    return true;
}

}  // namespace game
