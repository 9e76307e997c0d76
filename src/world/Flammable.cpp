#include "world/Flammable.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/physics/PhysicsWorld.h"
#include "world/HouseFurnishing.h"
#include "world/Steam.h"

namespace game {

static constexpr float PainInterval = 0.5f, TryInterval = 5;  // seconds

Flammable* Flammable::Above(const Component& touched) {
    if (auto* actor = touched.GetComponentInParent<CombatActorBase>()) return &actor->fire;
    return touched.GetComponentInParent<Flammable>();
}

void Flammable::Burn(float touches) {
    if (!CatchesFire()) return;
    burnHp = std::max(burnHp - touches, 0.0f);
    if (burned || burnHp > 0.01f) return;  // sums of small parts may fall just short
    Light();
    TellOthers(true);
}

void Flammable::Light() {
    burned = true;
    OnFireBegins();
    if (GetFlames().fire) GetFlames().fire->SetActive(true);
    smoulder.Stop();  // the routine of an earlier fire may still run after water has put that out
    smoulder = FlammableThing().StartRoutine(BurnOn());
}

void Flammable::TellOthers(bool burns) {
    Component& thing = FlammableThing();
    if (IsShared(thing.gameObject))
        CustomGameplayTools::InvokeActionForAllGameTypes("SyncFire", &thing, {burns}, Target::Others.LatestOnly());
}

void Flammable::SyncFire(bool burns) {
    const Component& thing = FlammableThing();
    if (burns && !thing.gameObject.ActiveInHierarchy()) HouseFurnishing::ShowAt(thing.transform.Position());
    if (burns == burned || !thing.gameObject.ActiveInHierarchy()) return;
    burns ? Light() : GoOut();
}

Routine Flammable::BurnOn() {
    float waited = 0;
    while (BurnsOn()) {
        SufferFire();
        co_await Seconds(PainInterval);
        waited += PainInterval;
        if (waited < TryInterval || !MovesHere(FlammableThing().gameObject)) continue;
        waited = 0;
        if (PutOutFire()) co_return;
    }
    if (GetFlames().fire) GetFlames().fire->SetActive(false);
}

bool Flammable::PutOutFire() {
    const auto* actor = dynamic_cast<const CombatActorBase*>(&FlammableThing());
    const Vector3 place = actor ? actor->BodyPosition() : FlammableThing().transform.Position();
    if (!Physics().OverlapSphere(place, 1, Layer::Mask(Layer::FireField), Triggers::Include, 1).empty()) return false;
    GoOut();
    TellOthers(false);
    return true;
}

void Flammable::GoOut() {
    burned = false;
    burnHp = Touches;
    if (GetFlames().fire) TurnToSteam(*GetFlames().fire, GetFlames().steam);
    OnFirePutOut();
}

}  // namespace game
