#include "core/Hit.h"

#include <algorithm>

#include "engine/base/Component.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/net/Room.h"
#include "online/session/Authority.h"

namespace game {

using TarnwickOnline::DamageCause;
using TarnwickOnline::DamageData;

GameObject* Hit::Sender() const { return with ? with.Get() : by ? &by->gameObject : nullptr; }

bool Hit::IsDecidedHere() const { return by ? DecidesFor(by->gameObject) : DecidesForRoom(); }

DamageData Hit::ForRoom() const {
    DamageData data;
    data.Damage = int(amount);
    data.From = from;
    data.Cause = cause;
    data.Direction = direction;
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

}  // namespace game
