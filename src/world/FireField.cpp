#include "world/FireField.h"

#include <algorithm>
#include <stdexcept>

#include "core/Authority.h"
#include "core/Layers.h"
#include "core/UsualFrame.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/ParticleEffect.h"
#include "player/LocalPlayer.h"
#include "weapons/Pool.h"
#include "world/Bomb.h"
#include "world/RidesAlong.h"

namespace game {

float FireField::RadiusOf(Pool& pool) {
    GameObject& fire = pool.GetFromPool();
    const auto* reach = fire.GetComponent<SphereCollider>();
    const float radius = reach ? reach->Radius() : 0;
    pool.BackToPool(fire);
    return radius;
}

FireField* FireField::Lay(Pool& pool, float radius, Vector3 point, Vector3 normal) {
    const uint32_t taken = Layer::Mask(Layer::FireField, Layer::Puddle);
    if (!Physics().OverlapSphere(point, radius * 0.8f, taken, Triggers::Include, 1).empty()) return nullptr;
    GameObject& fire = pool.GetFromPool();
    fire.GetTransform().SetParent(nullptr);
    fire.GetTransform().SetPose(point, Quaternion::LookRotation(normal));
    fire.SetActive(true);
    return fire.GetComponent<FireField>();
}

void FireField::SetPool(Pool& newPool, const std::vector<Ref<Collider>>&) { pool = newPool; }
void FireField::SetDamage(float, Transform*) { throw std::logic_error("a fire has a damage of its own"); }
void FireField::SetCallback(std::function<void(Vector3)>) { throw std::logic_error("a fire reports no hits"); }

void FireField::OnEnable() {
    if (particleSystems.empty())
        for (ParticleSystem* flames : GetComponentsInChildren<ParticleSystem>(true))
            if (steam != flames) particleSystems.emplace_back(flames);
    hp = 100;
    t = waitATtack = 0;
    burning.clear();
    transform.SetLocalScale(Vector3::One * 0.01f);
    for (const auto& flames : particleSystems) {
        if (!flames) continue;
        flames->loops = endless;
        flames->duration = lifeTime;
        flames->Play();
    }
}

void FireField::Update() {
    BurnWhatIsInside();
    const float size = Math::MoveTowards(transform.LocalScale().x, 1, growSpeed * Time().Delta());
    transform.SetLocalScale(Vector3::One * size);
    if (endless) return;
    t += Time().Delta();
    if (t >= lifeTime) Die();
}

// A thing with several colliders burns no faster than others. In a room all devices have the patch, and each burns the
// things that it controls.
void FireField::BurnWhatIsInside() {
    std::erase_if(burning, [](const Ref<Collider>& each) { return !each || !each->IsActiveAndEnabled(); });
    std::vector<Flammable*> touched;
    for (const auto& each : burning)
        if (Flammable* thing = Flammable::Above(*each);
            thing && MovesHere(each->gameObject) && !std::ranges::count(touched, thing))
            touched.push_back(thing);
    for (Flammable* thing : touched) thing->Burn(Flammable::TouchesPerSecond * Time().Delta());
}

void FireField::PutOutFire() {
    hp -= 10;
    if (steam && !steam->bursts.empty()) steam->Emit(steam->bursts.front().most);
    if (hp <= 0) Die();
}

void FireField::Die() {
    burning.clear();
    OnDie();
}

void FireField::OnDie() {
    if (pool)
        pool->BackToPool(gameObject);
    else
        Destroy(gameObject);
}

void FireField::OnTriggerEnter(Collider& other) {
    if (Layer::IsBody(other.Layer()) && !other.IsTrigger() && Flammable::Above(other)) burning.emplace_back(other);
}

void FireField::OnTriggerExit(Collider& other) {
    if (!other.GetComponentInParent<Bomb>()) std::erase(burning, Ref<Collider>(other));
}

void FireField::OnTriggerStay(Collider& other) {
    LocalPlayer* player = LocalPlayer::Is(other) ? LocalPlayer::Instance() : nullptr;
    if (!player) return;
    waitATtack += Time().Delta();
    if (waitATtack < TimeBetweenBurns()) return;
    if (IsShared(player->TargetTransform().gameObject)) {
        DoOnlinePlayerDamage(*player, gentle ? 1 : int(waitATtack / UsualPhysicsStep + 0.5f));
    } else {
        player->TakeHit({.amount = 1, .by = *this});
    }
    waitATtack = 0;
}

void FireField::DoOnlinePlayerDamage(PlayerBody& player, int damage) {
    player.TakeHit({.amount = float(damage),
                    .cause = TarnwickOnline::DamageCause::Fire,
                    .from = "Fire field",
                    .by = *this,
                    .countedBy = Hit::Device::Victim});
}

GameObject& FireField::MakePatch(const char* name) {
    GameObject& fire = GameObject::CreateTemplate(name);
    fire.SetActive(false);
    fire.SetLayer(Layer::FireField);
    auto& reach = fire.AddComponent<SphereCollider>();
    reach.SetRadius(1.1f);
    reach.SetTrigger(true);
    // The patch faces away from the ground, so its flames are turned to go up.
    GameObject& flames = fire.AddChild("Flames");
    flames.GetTransform().SetLocalRotation(Quaternion::Euler(90, 0, 0));
    BuildEffect("fire-field", flames);
    GameObject& steam = fire.AddChild("Steam");
    steam.GetTransform().SetLocalRotation(Quaternion::Euler(90, 0, 0));
    AddPlacedSound(fire, {.clip = MakeSound("fire", 2), .loop = true, .volume = 0.5f});
    BuildEffect("steam", steam).playOnEnable = false;
    fire.AddComponent<RidesAlong>();
    return fire;
}

namespace {

const ResourceMaker<GameObject> fireField("Prefabs/World/FireField",
                                          [] { return &FireField::MakeTemplate<FireField>("FireField").gameObject; });
const ResourceMaker<GameObject> ofPlayers("Prefabs/World/GentleFireField", [] {
    auto& fire = FireField::MakeTemplate<FireField>("FireField");
    fire.gentle = true;
    return &fire.gameObject;
});

}  // namespace

}  // namespace game
