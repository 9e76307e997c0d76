#include "online/play/OnlineCombatActorBase.h"

#include <algorithm>

#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Ground.h"
#include "engine/anim/Tween.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/BoxCollider.h"
#include "online/play/OnlineActorsController.h"
#include "online/play/OnlineInteractableGravyObject.h"
#include "online/play/RandomNicknamePicker.h"
#include "online/session/DamageData.h"
#include "online/session/NetCore.h"
#include "online/session/SizeOfThing.h"
#include "online/space/Planet.h"

namespace game::TarnwickOnline {

MethodTable CombatActorBase::Methods() {
    using Actor = CombatActorBase;
    return Component::Methods().With({FireMethod<Actor>(),
                                      {"Activate", &Actor::Activate, Caller::Anybody},  // every shot wakes the fighters
                                      {"Deactivate", &Actor::Deactivate, Caller::OwnerOrHost},
                                      {"Die", &Actor::Die, Caller::Host},
                                      {"ToolGunDie", &Actor::ToolGunDie, Caller::Anybody},
                                      {"ToolGunResurrect", &Actor::Resurrect, Caller::Anybody},
                                      {"Immortal", &Actor::Immortal, Caller::Anybody},
                                      {"Virus", &Actor::Virus, Caller::Anybody},
                                      {"ChangeScale", &Actor::ChangeScale, Caller::Anybody},
                                      {"DestroyMe", &Actor::DestroyMe},
                                      {"PlayAnimation", &Actor::PlayAnimation, Caller::OwnerOrHost}});
}

bool CombatActorBase::IsMine() const { return MovesHere(gameObject); }

void CombatActorBase::Wake() {
    health = GetComponent<CombatActorHealth>();
    meshAgent = GetComponent<NavAgent>();
    anim = GetComponentInChildren<Animator>(true);
    body = GetComponent<InteractableGravyObject>();
    _myPlanet = Ref<Planet>(GetComponentInParent<Planet>(true));
    _netPosition = transform.Position();
    _netRotation = transform.Rotation();
    _netScale = transform.LocalScale();
    for (const Ref<GameObject>& effect : {fireFx, virusFx})
        if (effect) effect->SetActive(false);
    Nickname = RandomNicknamePicker::GetRandomNickname();
}

void CombatActorBase::OnEnable() {
    OnSpawned->Add(*this, &CombatActorBase::OnFighterSpawned);
    OnDie->Add(*this, &CombatActorBase::ForgetDead);
    if (const auto actors = ActorsController::Instance(); actors && !dead) {
        actors->AddEnemy(*this);
        const bool awake = actors->IsSomeActorActive();
        if (!std::ranges::count(actors->combatActors, Ref<CombatActorBase>(this)))
            actors->combatActors.emplace_back(this);
        if (awake) Activate();
    }
    OnSpawned->Raise(*this);
}

void CombatActorBase::OnDisable() {
    OnSpawned->Remove(*this, &CombatActorBase::OnFighterSpawned);
    OnDie->Remove(*this, &CombatActorBase::ForgetDead);
}

// Chooses a target anew when another fighter appears, who may be nearer. The fight begins once the target is in reach.
void CombatActorBase::OnFighterSpawned(CombatActorBase& spawned) {
    if (&spawned != this) TryToChangeTarget();
}

void CombatActorBase::ForgetDead(CombatActorBase& victim) {
    if (currentTarget != &victim.transform) return;
    LeaveFight();
    currentTarget = {};
    attackTimer = 0;
}

// --- Waking ---

void CombatActorBase::Activate() {
    if (dead) return;
    IsActive = true;
    if (meshAgent && IsMine() && !_canFly) meshAgent->SetEnabled(true);
    TryToChangeTarget();
}

// Kills the fighter if he has been thrown off his planet: he would live on where no player finds him.
void CombatActorBase::DieBelowPlanet() {
    if (health && _myPlanet->IsBelow(transform.Position()))
        health->TakeHit({.amount = 10000, .countedBy = Hit::Device::Victim});
}

void CombatActorBase::ListenForVisitors() {
    if (const bool visited = _myPlanet->PlayerInside(); visited != IsActive) visited ? Activate() : Deactivate();
}

void CombatActorBase::Deactivate() {
    IsActive = isFighting = false;
    currentTarget = {};
    if (meshAgent && meshAgent->Enabled()) {
        meshAgent->ResetPath();
        meshAgent->SetStopped(true);
    }
}

// --- Death ---

// Called on every device, as his hit points end on each. The host also tells players who join later, and removes the
// body.
void CombatActorBase::Die() {
    if (std::exchange(dead, true)) return;
    if (IsShared(gameObject) && DecidesForRoom())
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::Die, this, {}, Target::Others.LatestOnly());
    ++Deaths;
    gameObject.SetTag("Untagged");
    IsActive = isFighting = false;
    StopAttack();
    if (health) {
        health->currentHp = 0;
        health->immortal = false;
    }
    if (meshAgent) meshAgent->SetEnabled(false);
    if (const auto actors = ActorsController::Instance()) {
        std::erase(actors->combatActors, Ref<CombatActorBase>(this));
        actors->RemoveEnemy(*this);
        actors->deadActors.emplace_back(this);
    }
    if (body && body->HasRagdoll())
        body->ActivatRagdoll();
    else
        PlayAnimation(AnimationType::Death);
    Lay(true);
    OnDie->Raise(*this);
    Burst();
    const bool goes = typeOfActor == TypeOfActor::Vorlims || blast;
    if (goes) goesAway = StartRoutine(GoAway());
}

// Lays the solid box of a creature on its side, as its dead body lies, or sets it up again. The body tips over about
// its feet, so it is raised to keep its lower side out of the ground.
void CombatActorBase::Lay(bool down) {
    auto* box = GetComponent<BoxCollider>();
    if (!box) return;
    const Vector3 center = box->Center(), size = box->Size(), place = transform.Position();
    const float way = down ? 1 : -1, girth = (down ? size.x : size.y) * transform.LossyScale().y;
    box->SetCenter({-center.y * way, center.x * way, center.z});
    box->SetSize({size.y, size.x, size.z});
    if (IsMine() && FindGround({place + Vector3::Up * 0.1f, Vector3::Down}, girth))
        Tweens::Move(transform, place + Vector3::Up * (way * girth / 2), 0.5f);
}

void CombatActorBase::Burst() {
    if (!blast) return;
    blast->GetTransform().SetParent(nullptr);
    blast->SetActive(true);
    Destroy(blast, 5);
}

Routine CombatActorBase::GoAway() {
    co_await Seconds(blast ? 0 : dieTime);
    // Waits until another device has removed the fighter, or this one has become the host.
    while (!DecidesForRoom()) co_await Seconds(1);
    DestroyMe();
}

void CombatActorBase::DestroyMe() { Remove(gameObject); }

void CombatActorBase::Resurrect() {
    if (!std::exchange(dead, false)) return;
    StopRoutine(goesAway);
    gameObject.SetTag(typeOfActor == TypeOfActor::Allias ? "Allies" : "Enemy");
    if (health) health->currentHp = health->maxHP;
    burned = false;
    Lay(false);
    if (body) body->GettingUp();
    shown = AnimationType::Death;
    if (const auto actors = ActorsController::Instance()) {
        const bool awake = actors->IsSomeActorActive();
        std::erase(actors->deadActors, Ref<CombatActorBase>(this));
        actors->combatActors.emplace_back(this);
        actors->AddEnemy(*this);
        if (awake) Activate();
    }
    SetIdle();
}

// --- What the tool gun does ---

void CombatActorBase::Immortal() {
    if (health) health->immortal = true;
}

void CombatActorBase::Virus(bool) {
    if (std::exchange(Virused, true)) return;
    if (virusFx) virusFx->SetActive(true);
    using enum TypeOfActor;
    if (typeOfActor == Enemies) {
        typeOfActor = Allias;
        enemyTypes = {Vorlims, Enemies};
    } else if (typeOfActor == Allias) {
        typeOfActor = Enemies;
        enemyTypes = {Player, Allias, Vorlims};
    }
    TryToChangeTarget();
}

void CombatActorBase::ChangeScale(bool increase) {
    const float size = transform.LocalScale().x;
    if (!IsMine() || (increase ? size >= 2 : size <= 0.5f)) return;
    transform.SetLocalScale(transform.LocalScale() * (increase ? 1.1f : 0.9f));
}

// --- Fire ---

bool CombatActorBase::CatchesFire() { return !dead && !(body && (body->IsLevitating || body->BalloonsActive())); }

void CombatActorBase::SufferFire() {
    if (!burnable || !health) return;
    if (anim && !dead) anim->SetTrigger("Agony");
    health->TakeHit({.amount = 10, .countedBy = Hit::Device::Host});
}

void CombatActorBase::OnFirePutOut() {
    if (!dead) PlayAnimation(AnimationType::Idle);
}

// --- In a room ---

void CombatActorBase::Stream(NetworkStream& stream) {
    Vector3 position = transform.Position(), scale = transform.LocalScale();
    Quaternion rotation = transform.Rotation();
    stream.Sync(position);
    stream.Sync(rotation);
    stream.Sync(Kills);
    stream.Sync(Deaths);
    stream.Sync(Nickname);
    stream.Sync(scale);
    Vector3 hips = body ? body->LyingAt() : Vector3::Zero;
    stream.Sync(hips);
    if (stream.IsWriting()) return;
    constexpr size_t longestName = 100;  // bytes
    if (Nickname.size() > longestName) Nickname.resize(longestName);
    if (!IsSizeOfThing(scale)) throw StreamMismatch("nobody has this size");
    _netPosition = position;
    _netRotation = rotation;
    _netScale = scale;
    if (body) body->SetLyingAt(hips);
}

void CombatActorBase::FollowOwner() {
    followed = true;
    if (meshAgent) meshAgent->SetEnabled(false);
    const float part = Math::Clamp01(14 * Time().Delta());
    transform.SetLocalScale(Vector3::Lerp(transform.LocalScale(), _netScale, part));
    if (body && body->IsRagdolled()) return;
    const Vector3 before = transform.Position();
    transform.SetPose(Vector3::Lerp(transform.Position(), _netPosition, part),
                      Quaternion::Slerp(transform.Rotation(), _netRotation, part));
    ShowPace(transform.Position() - before);
}

// Makes the legs keep pace with the way since the last frame.
void CombatActorBase::ShowPace(Vector3 way) {
    const float time = Time().Delta();
    if (anim && time > 0) anim->SetFloat("Speed", way.WithY(0).Length() / time, 0.1f, time);
}

void CombatActorBase::Update() {
    if (!IsMine()) return FollowOwner();
    if (std::exchange(followed, false) && IsActive) Activate();
    ShowPace(transform.Position() - _netPosition);
    _netPosition = transform.Position();
    _netRotation = transform.Rotation();
    _netScale = transform.LocalScale();
    if (dead) return;
    if (_myPlanet) {
        ListenForVisitors();
        DieBelowPlanet();
    }
    Think();
}

}  // namespace game::TarnwickOnline
