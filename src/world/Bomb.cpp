#include "world/Bomb.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/SaveManager.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/base/Routine.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "weapons/IPoolObject.h"
#include "weapons/MyRope.h"

namespace game {

// Whether a limb belongs to a character who has not fallen: then only the whole body is pushed.
static bool IsOnHisFeet(const Collider& limb) {
    const auto* ragdoll = limb.GetComponentInParent<Tessiq::Flomerant::Scripts::Charachter::QelRagdoll>();
    return ragdoll && !ragdoll->IsRagdolled();
}

// --- Until it goes off ---

void Bomb::Start() {
    rb = GetComponent<Body>();
    igo = GetComponent<InteractableGravyObject>();
    StartRoutine(StartUp());
}

Routine Bomb::StartUp() {
    // A bomb that had stuck in the ground when the map was saved sticks again at once.
    const bool hasStuck = transform.Forward().y < -0.7f;
    if (rotateOnFall && !hasStuck) {
        Tumble();  // a new bomb settles first
        co_await Seconds(1);
    }
    if (explodeOnStart) GoOff(Vector3::Up);
}

void Bomb::Tumble() { tumblesUntil = Time().Now() + 1; }

bool Bomb::FliesNoseFirst() const { return rotateOnFall && !(igo && igo->IsJoined()) && Time().Now() >= tumblesUntil; }

void Bomb::Update() {
    if (!FliesNoseFirst() || !igo || igo->holded || !rb || rb->Velocity().Length() <= 1) return;
    rb->TurnTo(
        Quaternion::LookRotation(Vector3::MoveTowards(transform.Forward(), rb->Velocity(), 30 * Time().Delta())));
}

// Keeps the bomb from turning and from sticking while it lies on a vehicle, like any other load.
void Bomb::OnCollisionStay(const Collision& collision) {
    if (igo && !igo->MaySettleOn(collision.body.Get())) Tumble();
}

void Bomb::OnCollisionEnter(const Collision& collision) {
    OnCollisionStay(collision);
    const Vector3 normal = collision.contacts.empty() ? Vector3::Up : collision.contacts.back().normal;
    // The bomb sticks in the ground.
    if (normal.y > 0.6f && igo && igo->ropes.empty() && FliesNoseFirst() && rb) rb->SetKinematic(true);
    const bool rockets = Tag() == "Rocket" && collision.Object().Tag() == "Rocket";
    // While a map loads, things that lie on each other appear one by one and push.
    const bool isLoading = *SaveManager::isLoading;
    if (collision.impulse.Length() >= maxForceCollision && !rockets && !isLoading) GoOff(normal);
}

void Bomb::Activate() {
    if (model) model->SetActive(true);
    for (const auto& collider : colliders)
        if (collider) collider->SetEnabled(true);
    // Resets what the last use of a pooled bomb has left behind.
    active = burned = false;
    burnHp = Touches;
    health = 50;
}

// --- The blast ---

// Any player of a room may set a bomb off, as anybody can shoot at it.
MethodTable Bomb::Methods() {
    return Component::Methods().With({{"Explosion", &Bomb::Explosion, Caller::Anybody}, FireMethod<Bomb>()});
}

void Bomb::GoOff(Vector3 normal) { Hit{.countedBy = Hit::Device::Victim}.Tell(*this, &Bomb::Explosion, {normal}); }

void Bomb::Explosion(Vector3 normal) {
    if (!blast.IsRunning() && gameObject.ActiveInHierarchy()) blast = StartRoutine(CastExplosive(normal));
}

// How many things all blasts have reached in this frame.
static int& ReachedNow() {
    static Static<std::pair<int64_t, int>> reached;
    if (std::exchange(reached->first, Time().Frame()) != Time().Frame()) reached->second = 0;
    return reached->second;
}

void Bomb::BeginBlast(Vector3 normal) {
    if (model) model->SetActive(false);
    for (const auto& collider : colliders)
        if (collider) collider->SetEnabled(false);
    reached.clear();
    wave = {};
    wave.center = transform.Position();
    wave.radius = explosiveRadius;
    wave.force = explosionForce;
    wave.by = shotBy ? shotBy : Ref<Component>(this);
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
    wave.Push(Kind::Ball);  // happens at once, and whatever layer the balls are on
    if (!igo) return;
    for (const auto& rope : igo->ropes)
        if (rope) Destroy(rope->gameObject);
}

Routine Bomb::CastExplosive(Vector3 normal) {
    // In a heap of bombs each blast reaches all the other bombs. These go off one after the other, over several frames.
    constexpr int most = 4000;
    while (ReachedNow() > most) co_await NextFrame();
    BeginBlast(normal);
    // The vehicle or monster that carries the bomb is hit last, as the bomb and its blast end with it.
    std::vector<Ref<Collider>> carriers;
    while (true) {
        startRadius = explosiveSpeed > 0
                          ? Math::MoveTowards(startRadius, explosiveRadius, explosiveSpeed * Time().Delta())
                          : explosiveRadius;
        const uint32_t layers =
            Layer::Mask(Layer::GravyGunObject, Layer::Enemy, Layer::Character, Layer::Local, Layer::Ragdoll);
        const auto near = Physics().OverlapSphere(wave.center, startRadius, layers);
        ReachedNow() += std::max(int(near.size()) - int(reached.size()), 0);
        for (Collider* collider : near) {
            if (IsSpared(*collider)) continue;
            if (IsCarrier(*collider))
                carriers.emplace_back(collider);
            else
                Reach(*collider);
        }
        if (startRadius >= explosiveRadius) break;
        co_await NextFrame();
    }
    for (const auto& collider : carriers)
        if (collider && !IsSpared(*collider)) Reach(*collider);
    if (auto* pooled = GetComponent<IPoolObject>()) {
        pooled->OnDie();
    } else {
        if (explosive) Destroy(*explosive, 10);  // by then the blast's picture has burnt out
        if (destroyAfterExplode) Destroy(gameObject);
    }
}

// Whether a hit on this collider strikes something that the bomb is fixed to.
bool Bomb::IsCarrier(const Collider& collider) const {
    if (!transform.Parent()) return false;
    const auto carriers = Hittable::Above(*transform.Parent()), struck = Hittable::Above(collider);
    return std::ranges::find_first_of(struck, carriers) != struck.end();
}

bool Bomb::IsSpared(const Collider& collider) const {
    for (Transform* up = &collider.transform; up; up = up->Parent()) {
        if (reached.contains(Ref<Transform>(*up))) return true;
        if (up->GetComponent<Bomb>()) break;  // a mine is no part of the wall that it sits on
    }
    return std::any_of(ignoreForExplosion.begin(), ignoreForExplosion.end(),
                       [&](const auto& ignored) { return ignored && collider.transform.IsChildOf(*ignored); });
}

void Bomb::Reach(Collider& collider) {
    const bool limb = collider.Layer() == Layer::Ragdoll;
    if (limb && IsOnHisFeet(collider)) return;
    Strike(collider);
    if (Body* body = limb ? collider.GetBody() : nullptr) wave.Throw(*body);  // also moves the dead, who take no hits
    reached.emplace(collider.transform);
}

// Whether the bomb is this player's in a room: he has placed it, held it last or fired it. What monsters throw belongs
// to no player.
static bool IsOwnPlayers(const Bomb& bomb) {
    const NetworkView* view = ViewOf(bomb.shotBy ? bomb.shotBy->gameObject : bomb.gameObject);
    return Realtime().CurrentRoom() && view && view->Owner() == Realtime().Me().Number() &&
           !view->GetComponentInChildren<CombatActorBase>(true);
}

void Bomb::Strike(const Collider& collider) {
    Hit hit;
    hit.point = collider.transform.Position();
    hit.from = "Bomb";
    for (Hittable* thing : Hittable::Above(collider)) {
        const Kind kind = thing->HitKind();
        hit.amount = kind == Kind::Vehicle ? 9999 : kind == Kind::Actor && tsarBomb ? INFINITY : damage;
        if (kind == Kind::Player && IsOwnPlayers(*this)) {
            hit.cause = TarnwickOnline::DamageCause::Explosion;
            hit.origin = wave.center;
            hit.from = Realtime().Me().Nickname();
        }
        wave.Strike(*thing, hit);
    }
}

// --- Hits on the bomb ---

bool Bomb::IsHitAt(const GameObject& part) const { return part.Tag() == "Bombs" || part.Tag() == "Bomb"; }

void Bomb::TakeHit(const Hit& hit) {
    if (hit.by != this && !blast.IsRunning())
        hit.Tell(*this, &Bomb::Explosion, {hit.blast ? Vector3::Up : transform.Up()});
}

void Bomb::SufferFire() {
    if (burnable) health -= 10;
    if (health <= 0 && MovesHere(gameObject)) GoOff(transform.Up());
}

}  // namespace game
