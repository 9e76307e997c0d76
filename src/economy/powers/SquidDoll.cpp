#include "economy/powers/SquidDoll.h"

#include <cmath>

#include "actors/ActorBeams.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/powers/AngleAndRadiusHandler.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/LineRenderer.h"
#include "online/session/NetPlayer.h"
#include "world/MapBarrier.h"

namespace game {

MethodTable SquidDoll::Methods() { return Drone::Methods().With({{"Vanish", &SquidDoll::Vanish, Caller::Creator}}); }

int SquidDoll::Creator() const {
    const NetworkView* view = ViewOf(gameObject);
    return view ? view->Creator() : 0;
}

void SquidDoll::Start() {
    currentState = FlyingStates::OnPoint;
    const NetPlayer* player = NetPlayer::Of(Creator());
    if (player && ModeRules::Current().FightsInTeams()) team = player->TeamOfPlayer();
}

// --- Its end ---

void SquidDoll::Dismiss() {
    NetworkView* view = ViewOf(gameObject);
    if (IsShared(gameObject) && view)
        view->Call(&SquidDoll::Vanish, Target::All);
    else
        Vanish();
}

// Removes the doll on the device that decides for it, which is another one while its creator watches an ad.
void SquidDoll::Vanish() {
    if (DecidesFor(gameObject)) Remove(gameObject);
}

void SquidDoll::OnPlayerLeft(Player& player) {
    if (player.Number() == Creator() && DecidesForRoom()) Remove(gameObject);
}

// --- Its foes ---

static Vector3 AimPoint(const Transform& foe) {
    const auto* actor = foe.GetComponent<CombatActorBase>();
    if (!actor) return foe.Position() + Vector3::Up * 1.5f;
    return actor->ropePoint ? actor->ropePoint->Position() : actor->transform.Position();
}

void SquidDoll::Update() {
    lifetime -= Time().Delta();
    if (lifetime < -1) Vanish();  // the creator's device should have removed the doll a second ago
    if (DecidesFor(gameObject)) CombatTick();
    Draw();
}

void SquidDoll::CombatTick() {
    const PlayerBody* player = target ? PlayerBody::Above(*target) : nullptr;
    if (currentState == FlyingStates::Firing && (!target || (player && player->IsAway()))) Finish();
    if (target) {
        aim = AimPoint(*target);
        if (head) head->LookAt(aim.WithY(head->Position().y));
    }
    sinceSearch += Time().Delta();
    if (sinceSearch < 0.2f || currentState != FlyingStates::OnPoint || (igo && igo->holded)) return;
    sinceSearch = 0;
    target = Ref<Transform>(FindTarget());
    if (!target) return;
    currentState = FlyingStates::Firing;
    aim = AimPoint(*target);
    shown.fill(true);
    StopRoutine(attack);
    attack = StartRoutine(Attack());
}

bool SquidDoll::IsFoe(const PlayerBody& player) const {
    const auto* avatar = dynamic_cast<const NetPlayer*>(&player);
    const NetworkView* view = avatar ? ViewOf(avatar->gameObject) : nullptr;
    if (!view || view->Owner() == Creator() || !player.IsAlive() || player.IsAway()) return false;
    const TeamType other = player.TeamOfPlayer();
    return !ModeRules::Current().FightsInTeams() || (other != TeamType::None && other != team);
}

Transform* SquidDoll::FindTarget() const {
    Transform* nearest = nullptr;
    float least = INFINITY;
    const auto consider = [&](Transform& candidate) {
        const float distance = (candidate.Position() - transform.Position()).SqrLength();
        if (distance >= least || !Reaches(AimPoint(candidate))) return;
        least = distance;
        nearest = &candidate;
    };
    for (CombatActorBase* actor : FindFoes()) consider(actor->transform);
    const float reach = AngleAndRadiusHandler->attackRadius;
    for (const Collider* near : Physics().OverlapSphere(transform.Position(), reach, attackLayers))
        if (PlayerBody* player = PlayerBody::Above(*near); player && IsFoe(*player))
            consider(player->TargetTransform());
    return nearest;
}

// --- Its beams ---

bool SquidDoll::HasLost(Vector3 place) const {
    const auto* actor = target->GetComponent<CombatActorBase>();
    const PlayerBody* player = actor ? nullptr : PlayerBody::Above(*target);
    if (actor ? actor->dead : !player || !player->IsAlive() || player->IsAway()) return true;
    return !Reaches(place);
}

Routine SquidDoll::Attack() {
    while (target) {
        const Vector3 place = AimPoint(*target);
        co_await Seconds(damageDelay);
        if (!target || HasLost(place)) break;
        for (size_t eye = 0; eye < _lasers.size(); ++eye) {
            hits[eye] = bool(Physics().Linecast(_lasers[eye].laserStart->Position(), AimPoint(*target), AllLayers));
            if (hits[eye]) Burn();
            if (!target) break;
        }
    }
    Finish();
}

void SquidDoll::Burn() {
    const Hit hit{.amount = damage, .countsForPlayer = false, .from = "SkinSuperPower", .by = *this};
    if (auto* actor = target->GetComponent<CombatActorHealth>()) {
        if (actor->currentHp > 0) return actor->TakeHit(hit);
        target = {};
    } else if (PlayerBody* player = PlayerBody::Above(*target)) {
        player->TakeHit(hit);
    }
}

void SquidDoll::Finish() {
    target = {};
    shown.fill(false);
    hits.fill(false);
    currentState = FlyingStates::OnPoint;
    StopRoutine(attack);
}

void SquidDoll::Draw() {
    for (size_t eye = 0; eye < _lasers.size(); ++eye) {
        const LaserStruct& beam = _lasers[eye];
        beam.laser->gameObject.SetActive(shown[eye]);
        beam.hitEffect->gameObject.SetActive(shown[eye] && hits[eye]);
        if (shown[eye]) ActorBeams::Place(beam, aim);
    }
}

void SquidDoll::Stream(NetworkStream& stream) {
    stream.Sync(aim);
    for (bool& each : shown) stream.Sync(each);
    for (bool& each : hits) stream.Sync(each);
    Vector3 look = head ? head->EulerAngles() : Vector3::Zero;
    stream.Sync(look);
    if (head) head->SetRotation(Quaternion::Euler(look));
}

}  // namespace game
