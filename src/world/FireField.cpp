#include "world/FireField.h"

#include <algorithm>
#include <stdexcept>

#include "actors/CombatActorBase.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/ParticleEffect.h"
#include "player/CharacterHealth.h"
#include "vehicles/CarController.h"
#include "weapons/Pool.h"
#include "world/Bomb.h"

namespace game {

float FireField::RadiusOf(Pool& pool) {
    GameObject& fire = pool.GetFromPool();
    const auto* reach = fire.GetComponent<SphereCollider>();
    const float radius = reach ? reach->Radius() : 0;
    pool.BackToPool(fire);
    return radius;
}

void FireField::Lay(Pool& pool, float radius, Vector3 point, Vector3 normal) {
    const uint32_t taken = Layer::Mask(Layer::FireField, Layer::Puddle);
    if (!Physics().OverlapSphere(point, radius * 0.8f, taken, Triggers::Include, 1).empty()) return;
    GameObject& fire = pool.GetFromPool();
    fire.GetTransform().SetParent(nullptr);
    fire.GetTransform().SetPose(point, Quaternion::LookRotation(normal));
    fire.SetActive(true);
}

void FireField::SetPool(Pool& newPool, const std::vector<Ref<Collider>>&) { pool = newPool; }
void FireField::SetDamage(float, Transform*) { throw std::logic_error("a fire has a damage of its own"); }
void FireField::SetCallback(std::function<void(Vector3)>) { throw std::logic_error("a fire reports no hits"); }

void FireField::OnEnable() {
    hp = 100;
    t = waitATtack = 0;
    transform.SetLocalScale(Vector3::One * 0.01f);
}

void FireField::Update() {
    for (const auto& actor : combatActors)
        if (actor) actor->fire.Burn();
    for (const auto& car : carControllers)
        if (car) car->Burn();
    for (const auto& bomb : bombs)
        if (bomb) bomb->Burn();
    const float size = Math::MoveTowards(transform.LocalScale().x, 1, growSpeed * Time().Delta());
    transform.SetLocalScale(Vector3::One * size);
    if (endless) return;
    t += Time().Delta();
    if (t >= lifeTime) Die();
}

void FireField::PutOutFire() {
    hp -= 10;
    if (hp <= 0) Die();
}

void FireField::Die() {
    combatActors.clear();
    carControllers.clear();
    bombs.clear();
    OnDie();
}

void FireField::OnDie() {
    if (pool)
        pool->BackToPool(gameObject);
    else
        Destroy(gameObject);
}

static bool CanBurn(const Collider& thing) {
    return thing.gameObject.Layer() == Layer::GravyGunObject || thing.gameObject.Layer() == Layer::Enemy;
}

template <class T> static void AddOnce(std::vector<Ref<T>>& list, T* thing) {
    if (thing && !std::ranges::count(list, thing)) list.emplace_back(thing);
}

void FireField::OnTriggerEnter(Collider& other) {
    if (!CanBurn(other)) return;
    const std::string& tag = other.Tag();
    if (tag == "Enemy" || tag == "Allies" || tag == "Animal")
        AddOnce(combatActors, other.GetComponent<CombatActorBase>());
    else if (tag == "Bomb")
        AddOnce(bombs, other.GetComponentInParent<Bomb>());
    else if (tag != "Buildings")
        AddOnce(carControllers, other.GetComponentInParent<Trundor::CarController>());
}

void FireField::OnTriggerExit(Collider& other) {
    if (!CanBurn(other)) return;
    std::erase(combatActors, other.GetComponent<CombatActorBase>());
    std::erase(carControllers, other.GetComponentInParent<Trundor::CarController>());
}

// It hurts the player twice a second.
void FireField::OnTriggerStay(Collider& other) {
    auto* player = other.gameObject.Layer() == Layer::Character ? other.GetComponent<CharacterHealth>() : nullptr;
    if (!player) return;
    waitATtack += Time().Delta();
    if (waitATtack < 0.5f) return;
    waitATtack = 0;
    player->TakeDamage(1, &gameObject);
}

namespace {

GameObject* MakeFireField() {
    GameObject& fire = GameObject::CreateTemplate("FireField");
    fire.SetActive(false);
    fire.SetLayer(Layer::FireField);
    auto& reach = fire.AddComponent<SphereCollider>();
    reach.SetRadius(1.1f);
    reach.SetTrigger(true);
    // The patch looks away from the ground; its flames go up.
    GameObject& flames = GameObject::Create("Flames", &fire.GetTransform());
    flames.GetTransform().SetLocalRotation(Quaternion::Euler(90, 0, 0));
    BuildEffect("fire", flames);
    auto& sound = fire.AddComponent<AudioSource>();
    sound.clip = MakeSound("fire", 2);
    sound.loop = true;
    sound.spatialBlend = 1;
    sound.volume = 0.5f;
    fire.AddComponent<FireField>();
    return &fire;
}

const ResourceMaker<GameObject> fireField("Prefabs/World/FireField", MakeFireField);

}  // namespace

}  // namespace game
