#include "vehicles/tank/GunsController.h"

#include <algorithm>

#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/GunId.h"
#include "core/Hit.h"
#include "core/LoggerHelper.h"
#include "core/ModeRules.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/Allowance.h"

namespace game {

namespace {

// Name that the struck players of a room are shown.
std::string ShooterName() {
    const std::string name = Realtime().CurrentRoom() ? Realtime().Me().Nickname() : "";
    return name.empty() ? "Tank" : name;
}

std::string OwnNumber() { return GameStatus::IsOnline() ? std::to_string(Realtime().Me().Number()) : ""; }

void LogDamage(const std::string& text) { LoggerHelper::LogError("[TankDamageDebug][LegacyGunsController] " + text); }

}  // namespace

MethodTable GunsController::Methods() {
    return Component::Methods().With({{"ShootSync", &GunsController::ShootSync, Caller::Owner}});
}

void GunsController::Shoot() {
    if (!IsReady()) return;
    fireTimer = 0;
    CustomGameplayTools::InvokeActionForAllGameTypes(&GunsController::ShootSync, this, {}, Target::All.ViaServer());
}

// Shots beyond this number are ignored: no tank's gun reloads faster, whatever its player's device claims.
void GunsController::ShootSync() {
    static Static<Allowance> shots{5.0, 10.0};
    if (!shots->Take(Id())) return;
    if (currentBullets > 0) --currentBullets;
    fireTimer = 0;
    ++shotsFired;
    Play(DecidesFor(gameObject));
}

void GunsController::Play(bool recoils) {
    FireShell(recoils);
    if (DecidesFor(gameObject)) DoDamage();
}

// --- In a room ---

static constexpr int mostShots = 1'000'000'000;

void GunsController::Stream(NetworkStream& stream) {
    int fired = shotsFired;
    stream.Sync(fired);
    if (fired < 0 || fired > mostShots) throw StreamMismatch("nobody fires so often");
    shotsFired = fired;
}

// --- Damage ---

bool GunsController::IsTarget(const Collider& collider) const {
    return !collider.transform.IsChildOf(transform) && collider.GetBody() != rb;
}

void GunsController::DoDamage() {
    if (!ejectPoint) return LogDamage("skip damage: ejectPoint is null localActor=" + OwnNumber());
    const Vector3 from = ejectPoint->Position(), way = ejectPoint->Forward();
    Vector3 end = from + way * TankDamageRange;
    bool lands = false;
    for (const RaycastHit& hit : Physics().RaycastAll({from, way}, TankDamageRange, AllLayers, Triggers::Include)) {
        if (!IsTarget(*hit.collider) || (hit.collider->IsTrigger() && Hittable::Above(*hit.collider).empty())) continue;
        end = hit.point;
        lands = true;
        break;
    }
    std::vector<Hittable*> struck;  // nobody is hit twice by one shot
    Harm(Physics().OverlapCapsule(from, end, TankDirectHitRadius, AllLayers, Triggers::Include), from, struck);
    if (lands) Harm(Physics().OverlapSphere(end, TankImpactDamageRadius, AllLayers, Triggers::Include), end, struck);
}

void GunsController::Harm(std::vector<Collider*> touched, Vector3 from, std::vector<Hittable*>& struck) {
    std::ranges::stable_sort(
        touched, {}, [&](const Collider* collider) { return (collider->transform.Position() - from).SqrLength(); });
    const bool accident = ModeRules::Current().TankShotsAreAccidents();
    for (Collider* collider : touched) {
        if (!IsTarget(*collider)) continue;
        for (const auto kind : {Hittable::Kind::Actor, Hittable::Kind::Player}) {
            Hittable* target = Hittable::Above(*collider, kind);
            if (!target || std::ranges::count(struck, target)) continue;
            struck.push_back(target);
            const auto* body = dynamic_cast<const Component*>(target);
            // In a room the shot spares the tank's own driver.
            if (kind == Hittable::Kind::Player && body && IsShared(body->gameObject) && DecidesFor(body->gameObject))
                continue;
            Hit hit;
            hit.amount = TankPlayerDamage;
            hit.gun = TarnwickOnline::GunId::OfVehicle;
            hit.point = collider->transform.Position();
            hit.origin = ejectPoint->Position();
            hit.cause = accident ? TarnwickOnline::DamageCause::Vehicle : TarnwickOnline::DamageCause::Player;
            hit.from = ShooterName();
            hit.by = Ref<Component>(this);
            target->TakeHit(hit);
            const NetworkView* view = ViewOf(collider->gameObject);
            LogDamage(Format("{0} localActor={1} targetView={2} collider={3} damage={4}",
                             accident ? "soccer damage applied" : "damage applied", OwnNumber(), view ? view->Id() : -1,
                             collider->gameObject.name, int(TankPlayerDamage)));
        }
    }
}

}  // namespace game
