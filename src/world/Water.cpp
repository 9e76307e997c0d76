#include "world/Water.h"

#include "actors/CombatActorBase.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/play/FlameCollisionNetworkSync.h"
#include "weapons/Alchemy.h"
#include "world/FireField.h"
#include "world/FireVfx.h"
#include "world/ToolMarks.h"

namespace game {

void Water::OnParticleCollision(const ParticleHit& hit) {
    for (const ParticleContact& drop : hit.contacts) {
        if (float(++i) < frequency) continue;
        i = 0;
        Land(hit.other, drop);
    }
}

void Water::Land(GameObject& thing, const ParticleContact& drop) {
    if (Layer::IsBody(thing.Layer())) return Wet(thing);
    if (thing.Layer() != Layer::Default || CheckFire(drop.point) || !DecidesFor(gameObject)) return;
    if (const auto marks = ToolMarks::Instance()) marks->LayPuddle(drop.point, drop.normal);
}

void Water::Wet(GameObject& thing) {
    if (auto* actor = thing.GetComponentInParent<CombatActorBase>();
        actor && actor->typeOfActor == TypeOfActor::Vorlims)
        WetMonster(*actor);
    else if (Flammable* fire = Flammable::Above(thing.GetTransform()); fire && fire->burned)
        fire->PutOutFire();
}

// Lets the monster change: some have another form when they are wet. Then puts out its fire.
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

}  // namespace game
