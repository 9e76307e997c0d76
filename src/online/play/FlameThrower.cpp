#include "online/play/FlameThrower.h"

#include <algorithm>
#include <utility>

#include "core/Hit.h"
#include "engine/base/Clock.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "world/Flammable.h"

namespace game::TarnwickOnline {

// Called in every frame while the trigger is held.
void FlameThrower::OnFireDown() {
    if (!std::exchange(burns, true)) ShowStream(true);
    constexpr double perSecond = 20;
    if (Time().Now() < nextBurst) return;
    nextBurst = Time().Now() + 1 / perSecond;
    jet.Burst();
    HitDirectly();
}

void FlameThrower::OnFireUp() {
    if (std::exchange(burns, false)) ShowStream(false);
}

// Sets players and actors in the stream on fire at once. Things take as long to burn as in any other fire.
void FlameThrower::HitDirectly() {
    if (Time().Now() < _nextDirectHitTime) return;
    _nextDirectHitTime = Time().Now() + directHitInterval;
    std::vector<Flammable*> burning;
    std::vector<Hittable*> struck;
    for (const RaycastHit& hit :
         Physics().SphereCastAll(View(), directRadius, directRange, AllLayers, Triggers::Include)) {
        if (hit.collider->transform.IsChildOf(transform.Root())) continue;
        Hittable* actor = Hittable::Above(*hit.collider, Hittable::Kind::Actor);
        // The hit comes before the fire, so that the kill counts for this player if the actor burns to death.
        if (actor && !std::ranges::count(struck, actor)) {
            struck.push_back(actor);
            actor->TakeHit({.amount = directDamage, .point = hit.point, .by = *this});
        }
        Flammable* thing = Flammable::Above(*hit.collider);
        if (!thing || std::ranges::count(burning, thing)) continue;
        burning.push_back(thing);
        thing->Burn(actor ? Flammable::Touches : 1);
    }
}

}  // namespace game::TarnwickOnline
