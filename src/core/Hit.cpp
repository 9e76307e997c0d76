#include "core/Hit.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/Catalogue.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "engine/base/Component.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/net/Room.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/arena/TeamsManager.h"
#include "online/session/DamageData.h"

namespace game {

using TarnwickOnline::DamageCause;
using TarnwickOnline::DamageData;

GameObject* Hit::Sender() const { return with ? with.Get() : by ? &by->gameObject : nullptr; }

bool Hit::CountsHere(const GameObject& victim) const {
    if (countedBy == Device::This) return true;
    if (countedBy == Device::Victim) return DecidesFor(victim);
    return countedBy == Device::Striker && by ? DecidesFor(by->gameObject) : DecidesForRoom();
}

void Hit::Tell(Component& victim, std::string_view method, const ValueList& args, const Target& target) const {
    if (!IsShared(victim.gameObject))
        victim.CallWith(method, args);
    else if (CountsHere(victim.gameObject))
        CustomGameplayTools::InvokeActionForAllGameTypes(method, &victim, args, target);
}

void Hit::CreditKill(TeamType victims) const {
    auto* shooter = scores && by ? by->GetComponentInParent<CombatActorBase>() : nullptr;
    if (!shooter || !shooter->inRoom || shooter->Team == victims) return;
    ++shooter->Kills;
    // Every device sees the hit, but only the one that controls the shooter adds to the score.
    const auto teams = TeamsManager::Instance();
    if (teams && shooter->IsInTeam() && shooter->IsMine()) teams->AddKills(shooter->Team, 1);
}

// The name that the bot's plate shows in a team battle, otherwise that of its kind.
static std::string NameOfBot(const CombatActorBase& bot) {
    if (bot.IsInTeam()) return "Bot " + bot.Nickname;
    const CatalogueRow* kind = FindCatalogueRow(bot.gameObjectType);
    return kind ? "Bot " + kind->title : "";
}

DamageData Hit::ForRoom() const {
    DamageData data;
    constexpr float most = 100000;  // also used for an infinite amount, which kills everything
    data.Damage = int(std::min(amount, most));
    const auto* bot = cause == DamageCause::Bot && by ? by->GetComponentInParent<CombatActorBase>(true) : nullptr;
    data.From = bot ? NameOfBot(*bot) : from;
    data.Cause = cause;
    data.Direction = origin;
    data.isHeadShot = headShot;
    data.GunID = gun;
    data.ActorViewID = -1;
    if (cause != DamageCause::Player || !by) return data;
    if (const NetworkView* attacker = ViewOf(by->gameObject)) {
        if (const Room* room = Realtime().CurrentRoom()) data.Actor = Ref<Player>(room->Find(attacker->Owner()));
        data.ActorViewID = attacker->Id();
    }
    return data;
}

std::vector<Hittable*> Hittable::Above(const Component& struck) {
    std::vector<Hittable*> things;
    for (Transform* place = &struck.transform; place; place = place->Parent())
        for (Hittable* thing : place->gameObject.GetComponents<Hittable>())
            if (std::ranges::find(things, thing->HitKind(), &Hittable::HitKind) == things.end() &&
                thing->IsHitAt(struck.gameObject))
                things.push_back(thing);
    return things;
}

Hittable* Hittable::Above(const Component& struck, Kind kind) {
    const auto things = Above(struck);
    const auto found = std::ranges::find(things, kind, &Hittable::HitKind);
    return found == things.end() ? nullptr : *found;
}

bool Hittable::Strike(const Component& struck, const Hit& hit) {
    const auto things = Above(struck);
    for (Hittable* thing : things) thing->TakeHit(hit);
    return !things.empty();
}

void Shockwave::Throw(Body& body) {
    if (force == 0 || !thrown.emplace(body).second) return;
    body.SetKinematic(false);
    // Light things, such as an arm, take the same push as a whole body. This limits their speed, in metres a second.
    constexpr float fastest = 15;
    body.AddExplosionForce(std::min(force, body.Mass() * fastest), center, radius, lift, ForceMode::Impulse);
}

void Shockwave::Strike(Hittable& thing, Hit hit) {
    if (!struck.emplace(thing).second) return;
    hit.blast = this;
    hit.by = by;
    thing.TakeHit(hit);
}

void Shockwave::Push(Hittable::Kind kind) {
    Hit push;
    push.point = center;
    for (const Collider* reached : Physics().OverlapSphere(center, radius, AllLayers, Triggers::Ignore))
        if (Hittable* thing = Hittable::Above(*reached, kind)) Strike(*thing, push);
}

}  // namespace game
