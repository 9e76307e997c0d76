#include "world/Rocket.h"

#include <algorithm>

#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/ParticleEffect.h"
#include "weapons/Explosion.h"
#include "weapons/Pool.h"
#include "weapons/WeaponBuilder.h"
#include "world/GuidedMissile.h"

namespace game {

void Rocket::SetPool(Pool& pool, const std::vector<Ref<Collider>>& ignoreCollisionWith) {
    _pool = pool;
    for (const auto& other : ignoreCollisionWith)
        for (const auto& own : colliders)
            if (own && other) Physics().IgnoreCollision(*own, *other);
}

void Rocket::OnDie() {
    StopAllRoutines();
    if (_pool) return _pool->BackToPool(gameObject);
    if (explosive) Destroy(*explosive, 10);  // by then the blast's picture has burnt out
    Destroy(gameObject);
}

void Rocket::SetDamage(float newDamage, Transform* source) {
    damage = newDamage;
    const Ref<Transform> shooter(source);
    if (std::find(ignoreForExplosion.begin(), ignoreForExplosion.end(), shooter) == ignoreForExplosion.end())
        ignoreForExplosion.push_back(shooter);
}

void Rocket::OnEnable() {
    Activate();
    StartRoutine(BurnOut());
}

Routine Rocket::BurnOut() {
    co_await Seconds(fuel);
    if (!active) GoOff(Vector3::Up);
}

void Rocket::PhysicsStep() {
    if (!rb) rb = GetComponent<Body>();
    if (rb) rb->SetVelocity(active ? Vector3::Zero : transform.Forward() * speed);
}

namespace {

template <class T> GameObject* MakeRocket() {
    GameObject& object = GameObject::CreateTemplate("Rocket");
    object.SetActive(false);
    object.SetTag("Rocket");
    object.SetLayer(Layer::AllyShots);
    auto& body = object.AddComponent<Body>();
    body.SetMass(3);
    body.SetUsesGravity(false);
    body.SetContinuous(true);
    body.SetInterpolated(true);
    body.SetFrozenAxes(Freeze::Rotation);
    auto& solid = object.AddComponent<SphereCollider>();
    solid.SetRadius(0.08f);
    GameObject& model = object.AddChild("Model");
    BuildModel("weapons/rocket", model, HeldModel());
    GameObject& trail = model.AddChild("Trail", {0, 0, -0.25f});
    BuildEffect("rocket-trail", trail);
    GameObject& blast = AddExplosion(object, "Blast", 10);

    Rocket& rocket = object.AddComponent<T>();
    rocket.model = model;
    rocket.colliders = {solid};
    rocket.explosive = blast;
    rocket.explosiveRadius = 7;
    rocket.explosiveSpeed = 60;
    rocket.explosionForce = 600;
    rocket.maxForceCollision = 0;
    rocket.rotateOnFall = false;
    return &object;
}

const ResourceMaker<GameObject> rocket("Prefabs/Weapons/Rocket", MakeRocket<Rocket>);
const ResourceMaker<GameObject> guidedMissile("Prefabs/Weapons/GuidedMissile", [] {
    GameObject* missile = MakeRocket<GuidedMissile>();
    missile->name = "GuidedMissile";
    missile->GetComponent<GuidedMissile>()->speed = 16;
    return missile;
});

}  // namespace

}  // namespace game
