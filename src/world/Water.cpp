#include "world/Water.h"

#include "actors/CombatActorBase.h"
#include "core/BodyLayers.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SphereCollider.h"
#include "online/play/FlameCollisionNetworkSync.h"
#include "online/session/Authority.h"
#include "weapons/Alchemy.h"
#include "weapons/Pool.h"
#include "world/FireField.h"
#include "world/FireVfx.h"
#include "world/Puddle.h"

namespace game {

// The room keeps so many puddles of one stream for those who join later: older ones have dried up.
static constexpr int RememberedPuddles = 40;

MethodTable Water::Methods() { return Component::Methods().With({{"MakePuddle", &Water::MakePuddle, Caller::Owner}}); }

void Water::Start() {
    if (!puddlesPool) return;
    GameObject& sample = puddlesPool->GetFromPool();
    if (const auto* reach = sample.GetComponent<SphereCollider>()) radius = reach->Radius();
    puddlesPool->BackToPool(sample);
}

void Water::OnParticleCollision(const ParticleHit& hit) {
    if (float(++i) < frequency) return;
    i = 0;
    if (Layer::IsBody(hit.other.Layer())) return Wet(hit.other);
    if (hit.other.Layer() != Layer::Default || hit.contacts.empty()) return;
    const ParticleContact& last = hit.contacts.back();
    if (CheckFire(last.point) || !DecidesFor(gameObject)) return;
    auto* view = IsShared(gameObject) ? GetComponent<NetworkView>() : nullptr;
    if (!view) return MakePuddle(last.point, last.normal, {});
    view->Call("MakePuddle", Target::All.LatestOnly("puddle " + std::to_string(laid++ % RememberedPuddles)), last.point,
               last.normal);
}

void Water::Wet(GameObject& thing) {
    if (auto* actor = thing.GetComponentInParent<CombatActorBase>();
        actor && actor->typeOfActor == TypeOfActor::Vorlims)
        WetMonster(*actor);
    else if (Flammable* fire = Flammable::Above(thing.GetTransform()); fire && fire->burned)
        fire->PutOutFire();
}

// Some have another form when they are wet.
Task<> Water::WetMonster(Ref<CombatActorBase> monster) {
    co_await monster->Transformation(Alchemy::Water);
    if (monster && monster->fire.burned) monster->fire.PutOutFire();
}

bool Water::CheckFire(Vector3 position) const {
    const auto fires = Physics().OverlapSphere(position, 1, Layer::Mask(Layer::FireField), Triggers::Include);
    for (Collider* fire : fires) {
        if (auto* field = fire->GetComponentInParent<FireField>())
            field->PutOutFire();
        else if (auto* flames = fire->GetComponentInParent<FireVfx>())
            flames->PutOutFire();
    }
    if (!fires.empty() && MovesHere(gameObject)) TarnwickOnline::FlameCollisionNetworkSync::SendSplash(position);
    return !fires.empty();
}

void Water::MakePuddle(Vector3 position, Vector3 normal, const CallInfo& info) {
    if (!puddlesPool || !position.IsFinite() || !normal.IsFinite() || normal.y <= 0.6f) return;
    const uint32_t puddles = Layer::Mask(Layer::Puddle);
    if (!Physics().OverlapSphere(position, 0.1f * radius, puddles, Triggers::Include, 1).empty()) return;
    GameObject& puddle = puddlesPool->GetFromPool();
    const auto* water = puddle.GetComponent<Puddle>();
    if (info.replayed && water && Realtime().ServerTime() - info.serverTime > water->lifeTime)
        return puddlesPool->BackToPool(puddle);  // it has dried up
    puddle.GetTransform().SetParent(nullptr);
    puddle.GetTransform().SetPose(position, Quaternion::LookRotation(normal));
    puddle.SetActive(true);
}

}  // namespace game
