#include "weapons/ToiletBullet.h"

#include "actors/CombatActorBase.h"
#include "core/Hit.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/ParticleEffect.h"
#include "weapons/WeaponBuilder.h"

namespace game {

MethodTable ToiletBullet::Methods() {
    return Component::Methods().With({{"Destroy", &ToiletBullet::Destroy, Caller::NoPeer}});
}

void ToiletBullet::Start() { CallLater(&ToiletBullet::Destroy, 5); }

void ToiletBullet::Update() {
    if (!_active) return;
    const Vector3 before = transform.Position(), way = target - before;
    if (way != Vector3::Zero) transform.SetForward(way);
    transform.SetPosition(before + transform.Forward() * (speed * Time().Delta()));
    const auto touched = Physics().OverlapCapsule(transform.Position(), before, _triggerRadius, ~0u, Triggers::Include);
    for (const Collider* collider : touched)
        if (Meet(*collider)) return Destroy();
}

bool ToiletBullet::Meet(const Collider& other) {
    Hit hit;
    hit.by = this;
    hit.point = transform.Position();
    hit.origin = transform.Position();
    hit.countsForPlayer = false;
    if (const auto* actor = other.GetComponentInParent<CombatActorBase>()) {
        if (actor->typeOfActor != TypeOfActor::Vorlims && actor->typeOfActor != TypeOfActor::Allias) return false;
        Hittable* body = Hittable::Above(other, Hittable::Kind::Actor);
        if (!body) return false;  // this is only something that the actor carries
        hit.amount = 40;
        body->TakeHit(hit);
        return true;
    }
    if (Hittable* player = Hittable::Above(other, Hittable::Kind::Player)) {
        hit.amount = 100;
        player->TakeHit(hit);
        return true;
    }
    return !other.IsTrigger();
}

void ToiletBullet::Destroy() {
    _active = false;
    if (boomFx) boomFx->SetActive(true);
    engine::Destroy(gameObject, 0.3f);
}

namespace {

const ResourceMaker<GameObject> bullet("Prefabs/Weapons/ToiletBullet", [] {
    GameObject& object = GameObject::CreateTemplate("ToiletBullet");
    BuildModel("weapons/toilet-bullet", object.AddChild("Model"), HeldModel());
    GameObject& boom = object.AddChild("Boom");
    boom.SetActive(false);
    BuildEffect("splash", boom);
    AddPlacedSound(boom, {.clip = MakeSound("water", 4)});
    object.AddComponent<ToiletBullet>().boomFx = boom;
    return &object;
});

}  // namespace

}  // namespace game
