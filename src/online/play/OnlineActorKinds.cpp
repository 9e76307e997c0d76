#include "online/play/OnlineActorKinds.h"

#include <algorithm>

#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/GameStatus.h"
#include "core/Ground.h"
#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/play/OnlineInteractableGravyObject.h"
#include "online/session/Allowance.h"
#include "online/space/Planet.h"
#include "weapons/MuzzleFlash.h"

namespace game::TarnwickOnline {

// --- Enemies ---

void Enemy::SetCustomData(SpriteRef icon, float scale) {
    if (!_iconRenderer) return;
    _iconRenderer->sprite = std::move(icon);
    _iconRenderer->transform.SetLocalScale(Vector3::One * (3 * Math::Clamp01(scale)));
}

Routine Enemy::ITryToJump() {
    while (true) {
        previousPosition = transform.Position();
        co_await Seconds(Random().Range(3.0f, 7.0f));
        const bool stands = (transform.Position() - previousPosition).Length() < 0.3f;
        if (IsMine() && IsActive && !isFighting && currentTarget && stands &&
            (!_myPlanet || _myPlanet->TargetInJumpArea(currentTarget->Position())) &&
            (IsAboveReach(currentTarget->Position()) || !CanReachTarget(currentTarget->Position())))
            DoJump();
    }
}

// Returns true for a point too high to be struck from the ground. CanReachTarget is true also up to 3 m above that.
bool Enemy::IsAboveReach(Vector3 point) const { return point.y > transform.Position().y + 1.8f; }

void Enemy::DoJump() {
    if (!currentTarget || jumpSequence.IsPlaying()) return;
    if (meshAgent) meshAgent->SetEnabled(false);
    jumpSequence =
        Tweens::Jump(transform, currentTarget->Position(), 6, 1, 2).OnComplete([this] { StartRoutine(Fall()); });
}

// Brings the enemy, alive or dead, down from where its leap has ended, such as at a ship in the air. An enemy that has
// leapt off its planet finds no ground, and falls until it dies.
Routine Enemy::Fall() {
    const Vector3 from = transform.Position();
    const RaycastHit ground = FindGround({from + Vector3::Up * 0.5f, Vector3::Down}, INFINITY);
    const Vector3 end = ground ? ground.point : from + Vector3::Down * 1000;
    constexpr float speed = 12;
    while (Vector3::Distance(transform.Position(), end) > 0.1f) {
        transform.SetPosition(Vector3::MoveTowards(transform.Position(), end, speed * Time().Delta()));
        co_await NextFrame();
    }
    if (!dead && meshAgent) meshAgent->SetEnabled(true);
}

// --- Shooters ---

MethodTable ShooterActor::Methods() {
    return CombatActorBase::Methods().With({{"RPCActorShoot", &ShooterActor::RPCActorShoot, Caller::OwnerOrHost}});
}

bool ShooterActor::Hits(const Transform& target) const {
    return Vector3::Distance(target.Position(), transform.Position()) < shootDistance;
}

void ShooterActor::Attack() { StartRoutine(Shoot()); }
float ShooterActor::NextPause() const { return Random().Range(0.6f, 1.6f) * timeBetweenAttack; }

Routine ShooterActor::Shoot() {
    if (!shootPoint) co_return;
    ShootFrom(*shootPoint);
    if (!_shootSpray) {
        for (const Ref<Transform>& muzzle : _additionalShootPoint)
            if (muzzle) ShootFrom(*muzzle);
        co_return;
    }
    for (int shots = 2; shots > 0; --shots) {
        co_await Seconds(0.2f);
        if (!dead && shootPoint) ShootFrom(*shootPoint);
    }
}

void ShooterActor::ShootFrom(const Transform& muzzle) {
    if (!currentTarget) return;
    const Vector3 way = (currentTarget->Position() + Vector3::Up - muzzle.Position()).Normalized();
    CustomGameplayTools::InvokeActionForAllGameTypes(&ShooterActor::RPCActorShoot, this, {way, muzzle.Position()},
                                                     Target::All);
}

// All devices show the actor shooting, but only its controller makes the bullet, which then appears on the others. The
// allowance limits how often another device can have it do so.
void ShooterActor::RPCActorShoot(Vector3 direction, Vector3 point) {
    PlayAnimation(AnimationType::Fight);
    if (auto* flash = shootPoint ? shootPoint->GetComponent<MuzzleFlash>() : nullptr) flash->Emit();
    static Static<Allowance> shots{20.0, 40.0};
    if (!IsMine() || direction == Vector3::Zero || !shots->Take(Id())) return;
    const std::string name = "Prefabs/Projectiles/" + toiletBulletPrefab;
    const Quaternion turn = Quaternion::LookRotation(direction);
    GameObject* shot = nullptr;
    if (GameStatus::IsOnline())
        shot = Realtime().Instantiate(name, point, turn);
    else if (const auto* original = Resources().Load<GameObject>("Network/" + name))
        shot = &Instantiate(*original, point, turn);
    if (auto* bullet = shot ? shot->GetComponent<ToiletBullet>() : nullptr) bullet->_myActor = *this;
}

// --- Stalkers ---

MethodTable Stalker::Methods() {
    return CombatActorBase::Methods().With({{"AimAt", &Stalker::AimAt, Caller::OwnerOrHost}});
}

bool Stalker::Hits(const Transform& target) const {
    constexpr float reach = 30;  // metres
    return Vector3::Distance(target.Position(), transform.Position()) < reach;
}

// Called ten times a second. Harms the target only while the beam touches it.
void Stalker::Attack() {
    const NetworkView* view = currentTarget ? ViewOf(currentTarget->gameObject) : nullptr;
    if (const int target = view ? view->Id() : 0; GameStatus::IsOnline() && std::exchange(told, target) != target)
        CustomGameplayTools::InvokeActionForAllGameTypes(&Stalker::AimAt, this, {target}, Target::All.LatestOnly());
    if (!GameStatus::IsOnline()) burnt = currentTarget;
    if (!burnt || Vector3::Distance(aim, burnt->Position() + Vector3::Up) > 1.5f) return;
    Fight();
}

void Stalker::StopAttack() {
    burnt = {};
    if (IsMine() && std::exchange(told, 0) != 0)
        CustomGameplayTools::InvokeActionForAllGameTypes(&Stalker::AimAt, this, {0}, Target::All.LatestOnly());
}

void Stalker::AimAt(int target) {
    const NetworkView* view = target > 0 ? Realtime().FindView(target) : nullptr;
    burnt = view ? Ref<Transform>(view->transform) : Ref<Transform>();
    told = target;  // on all devices, as each may become the host
}

void Stalker::LateUpdate() {
    const bool shines = burnt && !dead && laserStart;
    if (laser && laser->gameObject.ActiveSelf() != shines) {
        laser->gameObject.SetActive(shines);
        aim = laserStart ? laserStart->Position() : transform.Position();
    }
    if (hitEffect) hitEffect->gameObject.SetActive(shines);
    if (!shines) return;
    aim = Vector3::Lerp(aim, burnt->Position() + Vector3::Up, Math::Clamp01(_laserEndSpeed * Time().Delta()));
    if (laser) laser->points = {laserStart->Position(), aim};
    if (hitEffect) hitEffect->SetPosition(aim);
}

// --- Bullets ---

MethodTable ToiletBullet::Methods() {
    return Component::Methods().With(
        {{"RPCToiletBulletHide", &ToiletBullet::Burst, Caller::OwnerOrHost}, {"Vanish", &ToiletBullet::Vanish}});
}

void ToiletBullet::Start() {
    born = Time().Now();
    _netPosition = transform.Position();
    _netRotation = transform.Rotation();
}

void ToiletBullet::Stream(NetworkStream& stream) {
    Vector3 position = transform.Position();
    Quaternion rotation = transform.Rotation();
    stream.Sync(position);
    stream.Sync(rotation);
    if (stream.IsWriting()) return;
    _netPosition = position;
    _netRotation = rotation;
}

void ToiletBullet::Update() {
    if (!_active) return;
    if (!MovesHere(gameObject)) {
        const float part = Math::Clamp01(22 * Time().Delta());
        transform.SetPose(Vector3::Lerp(transform.Position(), _netPosition, part),
                          Quaternion::Slerp(transform.Rotation(), _netRotation, part));
        return;
    }
    constexpr double life = 4;  // seconds
    const NetworkView* view = ViewOf(gameObject);
    const bool orphan = view && view->Creator() != 0 && view->Creator() != Realtime().Me().Number();
    if (Time().Now() > born + life || orphan) return End();
    const Vector3 before = transform.Position();
    transform.SetPosition(before + transform.Forward() * (speed * Time().Delta()));
    for (Collider* touched :
         Physics().OverlapCapsule(transform.Position(), before, _triggerRadius, AllLayers, Triggers::Ignore))
        if (Meet(*touched)) return End();
}

bool ToiletBullet::Meet(Collider& other) {
    if (other.transform.IsChildOf(transform) || (_myActor && other.transform.IsChildOf(_myActor->transform)))
        return false;
    Hit hit{.point = transform.Position(), .countsForPlayer = false, .from = "Bullet"};
    if (_myActor) hit.from = "Bot " + _myActor->_name;
    hit.by = _myActor ? Ref<Component>(_myActor.Get()) : Ref<Component>(this);
    hit.cause = DamageCause::Bot;
    for (Hittable* thing : Hittable::Above(other)) {
        hit.amount = thing->HitKind() == Hittable::Kind::Player ? 100 : other.Tag() == "Ship" ? 5 : 40;
        thing->TakeHit(hit);
    }
    return true;
}

void ToiletBullet::End() {
    _active = false;
    if (NetworkView* view = IsShared(gameObject) ? ViewOf(gameObject) : nullptr)
        view->Call(&ToiletBullet::Burst, Target::All);
    else
        Burst();
    CallLater(&ToiletBullet::Vanish, 0.3f);
}

void ToiletBullet::Vanish() { Remove(gameObject); }

void ToiletBullet::Burst() {
    _active = false;
    if (model) model->SetActive(false);
    if (boomFx) boomFx->SetActive(true);
}

}  // namespace game::TarnwickOnline
