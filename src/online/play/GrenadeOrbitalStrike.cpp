#include "online/play/GrenadeOrbitalStrike.h"

#include <algorithm>
#include <cstdio>

#include "actors/CombatActorBase.h"
#include "core/Ground.h"
#include "core/Hit.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Palette.h"
#include "engine/ui/Widgets.h"
#include "online/session/ShotsOfPlayers.h"
#include "weapons/Explosion.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/legacy/TargetScript.h"

namespace game::TarnwickOnline {

void GrenadeOrbitalStrike::Start() {
    if (auto* body = GetComponent<Body>()) {
        body->AddForce(transform.Forward() * 100, ForceMode::Impulse);
        body->AddTorque(transform.Right() * spin, ForceMode::Impulse);
    }
    StartRoutine(CountDown());
}

Routine GrenadeOrbitalStrike::CountDown() {
    constexpr float patience = 5;  // seconds; a grenade that rolls longer is removed
    co_await NextPhysicsStep();
    const auto* body = GetComponent<Body>();
    const double thrown = Time().Now();
    while (body && body->Velocity().Length() > 1) {
        if (Time().Now() > thrown + patience) {
            Destroy(gameObject);
            co_return;
        }
        co_await NextFrame();
    }
    for (const auto& ray : _rays)
        if (ray) ray->gameObject.SetActive(true);
    if (!onlySeen) ShowPanel();
    for (float left = grenadeTimer; left > 0; left -= Time().Delta()) {
        if (_inboundValue) _inboundValue->fillAmount = left / grenadeTimer;
        if (_inboundTime) _inboundTime->SetText(TimeLeft(left));
        co_await NextFrame();
    }
    Strike();
    Destroy(gameObject);
}

std::string GrenadeOrbitalStrike::TimeLeft(float seconds) {
    const int whole = int(seconds);
    const std::string part = std::to_string(int((seconds - float(whole)) * 1000));
    char text[32];
    std::snprintf(text, sizeof text, "Inbound: %02d:%s", whole, part.substr(0, 2).c_str());
    return text;
}

void GrenadeOrbitalStrike::ShowPanel() {
    using namespace Widgets;
    Canvas& canvas = CreateCanvas("OrbitalStrike", 12);
    auto& panel = Panel(canvas.gameObject, "Panel", PanelColor.WithAlpha(0.8f));
    panel.GetRect().Pin({0.5f, 1}, {0, -120}, {330, 62});
    auto& bar = Panel(panel.gameObject, "Bar", *PaletteColor("red"));
    bar.GetRect().Stretch(10, 40, 10, 10);
    bar.type = Image::Type::Filled;
    auto& text = Label(panel.gameObject, "Time", "", 24);
    text.GetRect().Stretch(8, 6, 8, 22);
    _inboundPanel = canvas.gameObject;
    _inboundValue = bar;
    _inboundTime = text;
}

void GrenadeOrbitalStrike::LateUpdate() {
    constexpr float height = 500;
    for (const auto& ray : _rays)
        if (ray) ray->points = {transform.Position(), transform.Position() + Vector3::Up * height};
}

void GrenadeOrbitalStrike::OnCollisionEnter(const Collision&) {
    if (impactSound) impactSound->PlayOneShot(impactSound->clip);
}

void GrenadeOrbitalStrike::OnDestroy() {
    if (_inboundPanel) Destroy(*_inboundPanel);
}

// Shows the explosion, and does the damage if this device's player threw the grenade. A ragdoll is hit once for each
// limb.
void GrenadeOrbitalStrike::Strike() {
    const Vector3 place = transform.Position();
    const RaycastHit ground = FindGround({place + Vector3::Up * 0.3f, Vector3::Down}, 50);
    if (explosionPrefab) {
        GameObject& blast = Instantiate(*explosionPrefab, ground ? ground.point : place,
                                        Quaternion::LookRotation(ground ? ground.normal : Vector3::Up));
        blast.SetActive(true);
        Destroy(blast, 6);
    }
    if (onlySeen) return;
    Hit hit;
    hit.cause = DamageCause::Explosion;
    hit.by = Shooter();
    std::vector<Hittable*> players;
    for (Collider* reached : Physics().OverlapSphere(place, radius, AllLayers, Triggers::Ignore)) {
        hit.point = reached->transform.Position();
        for (Hittable* thing : Hittable::Above(*reached)) {
            const bool player = thing->HitKind() == Hittable::Kind::Player;
            const auto* target = dynamic_cast<Ombrevo::Kestrune::Legacy::TargetScript*>(thing);
            if (target ? target->isHit : !player && thing->HitKind() != Hittable::Kind::Actor) continue;
            // On some devices a player's body has many colliders.
            if (player && std::ranges::count(players, thing)) continue;
            if (player) players.push_back(thing);
            const auto* actor = reached->GetComponentInParent<CombatActorBase>();
            const bool limb = reached->Layer() == Layer::Ragdoll;
            if (actor && !limb && actor->typeOfActor == TypeOfActor::Allias) continue;
            hit.amount = player ? 50 : 150;
            hit.from = player ? Realtime().Me().Nickname() : "Orbital strike";
            hit.flinch = limb;
            thing->TakeHit(hit);
        }
    }
}

namespace {

GameObject* MakeGrenade() {
    GameObject& object = GameObject::CreateTemplate("GrenadeOrbitalStrike");
    object.SetLayer(Layer::AllyShots);
    BuildModel("weapons/grenade", object, HeldModel());
    object.AddComponent<SphereCollider>().SetRadius(0.1f);
    auto& body = object.AddComponent<Body>();
    body.SetMass(6);
    body.SetContinuous(true);
    body.SetAngularDrag(3);
    auto& grenade = object.AddComponent<GrenadeOrbitalStrike>();
    for (const auto& [color, width] : {std::pair("red+", 0.12f), {"red", 0.5f}}) {
        GameObject& ray = object.AddChild("Ray");
        ray.SetActive(false);
        auto& line = ray.AddComponent<LineRenderer>();
        line.startWidth = line.endWidth = width;
        line.startColor = line.endColor = PaletteColor(color)->WithAlpha(width < 0.2f ? 1 : 0.3f);
        auto material = std::make_shared<Material>("Ray");
        material->transparent = material->unlit = true;
        line.materials = {material};
        line.castsShadows = false;
        grenade._rays.emplace_back(line);
    }
    GameObject& blast = AddExplosion(object, "Blast", 20);
    blast.GetTransform().SetLocalScale(Vector3::One * 3);
    grenade.explosionPrefab = blast;
    grenade.impactSound = AddPlacedSound(object, {.clip = MakeSound("thud.metal", 2), .playOnWake = false});
    return &object;
}

const ResourceMaker<GameObject> grenade("Prefabs/Weapons/GrenadeOrbitalStrike", MakeGrenade);

}  // namespace

}  // namespace game::TarnwickOnline
