#include "world/ElectricPuddle.h"

#include <algorithm>
#include <cmath>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/Catalogue.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "core/UsualFrame.h"
#include "engine/audio/SoundMaker.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/ParticleEffect.h"
#include "player/LocalPlayer.h"
#include "world/Foothold.h"

namespace game {

static constexpr float Dose = 0.1f, DosesPerSecond = 60;  // hit points; smaller doses would be lost in rounding
static constexpr double Gone = 0.1;                       // seconds without a contact after which a victim has left

void ElectricPuddle::Wake() { electricFxs.push_back({electricFxForCharacter, {}}); }

void ElectricPuddle::OnTriggerStay(Collider& other) {
    if (other.IsTrigger()) return;
    if (LocalPlayer* player = LocalPlayer::Is(other) ? LocalPlayer::Instance() : nullptr) {
        playerSeen = Time().Now();
        if (!player->IsAlive()) return;
        doses += Dose * (Time().Delta() / UsualPhysicsStep);
        const float least = IsShared(player->TargetTransform().gameObject) ? 1 : Dose;  // health loses no smaller parts
        const float amount = std::floor(doses / least + 0.01f) * least;
        if (amount == 0) return;
        doses -= amount;
        player->TakeHit({.amount = amount, .by = *this, .countedBy = Hit::Device::Victim});
    } else if (Layer::IsBody(other.Layer())) {
        auto* actor = other.GetComponentInParent<CombatActorBase>();
        if (!actor) return;
        auto victim = std::ranges::find(victims, Ref(actor), &Victim::actor);
        if (victim == victims.end()) victim = victims.insert(victim, {*actor});
        victim->seen = Time().Now();
    }
}

void ElectricPuddle::Update() {
    const double now = Time().Now();
    std::erase_if(victims, [&](const Victim& victim) {
        const bool left = !victim.actor || now - victim.seen > Gone;
        if (left) Release(victim);
        return left;
    });
    // In a room actors are hurt only twice a second, as each hit is a message.
    due += Time().Delta();
    float damage = 0;
    if (!IsShared(gameObject) || due >= 0.5f) {
        const float doses = std::floor(due * DosesPerSecond + 0.01f);
        due -= doses / DosesPerSecond;
        damage = doses * Dose;
    }
    bool buzzes = now - playerSeen <= Gone;
    for (const Victim& victim : std::vector(victims)) {
        Shock(*victim.actor, damage);
        buzzes |= victim.actor && !victim.actor->dead;
    }
    if (damageSound) damageSound->volume = buzzes ? 1 : 0;
}

void ElectricPuddle::OnDisable() {
    for (const Victim& victim : victims) Release(victim);
    victims.clear();
}

void ElectricPuddle::Release(const Victim& victim) {
    for (ElectricFxsAndActors& slot : electricFxs) {
        if (!victim.actor || slot.CombatActor != victim.actor) continue;
        if (slot.ParticleSystem) slot.ParticleSystem->gameObject.SetActive(false);
        slot.CombatActor = {};
        victim.actor->electric = false;
        if (victim.actor->IsInState({"Electric"})) victim.actor->SetIdle(false);
    }
}

ElectricPuddle::ElectricFxsAndActors* ElectricPuddle::SlotOf(const CombatActorBase& actor) {
    const auto slot = std::ranges::find_if(electricFxs, [&](const auto& each) { return each.CombatActor == &actor; });
    return slot == electricFxs.end() ? nullptr : &*slot;
}

void ElectricPuddle::Shock(CombatActorBase& actor, float damage) {
    if (actor.freezed) return;
    if (!SlotOf(actor) && !actor.dead) TakeSlot(actor);
    if (!actor.dead) {
        actor.electric = true;  // in every frame, as he may have left another puddle
        if (!actor.IsInState({"Electric"})) {
            if (!actor.Ragdoll())
                actor.SetAnimatorTrigger("Idle");
            else if (actor.IsInState({"mixamo_com_idle"}))
                actor.SetAnimatorTrigger("Electric");
        }
        if (damage > 0 && actor.health)
            actor.health->TakeHit({.amount = damage, .by = *this, .countedBy = Hit::Device::Victim});
    }
    if (const auto* slot = SlotOf(actor); slot && slot->ParticleSystem)
        slot->ParticleSystem->gameObject.SetActive(!actor.dead);
}

// Gives the actor free sparks, as tall as he is, or a copy if none are free.
void ElectricPuddle::TakeSlot(CombatActorBase& actor) {
    auto slot = std::ranges::find_if(electricFxs, [](const auto& each) { return !each.CombatActor; });
    if (slot == electricFxs.end()) {
        if (!electricFxForCharacter) return;
        GameObject& copy = Instantiate(electricFxForCharacter->gameObject, &transform);
        slot = electricFxs.insert(slot, {copy.GetComponent<ParticleSystem>(), {}});
    }
    slot->CombatActor = actor;
    if (!slot->ParticleSystem) return;
    Transform& sparks = slot->ParticleSystem->transform;
    const auto* thing = actor.interactableGravyObject.Get();
    const float height = thing ? thing->height : 1.9f;
    sparks.SetPosition(actor.ropePoint ? actor.ropePoint->Position() : actor.transform.Position());
    slot->ParticleSystem->shapeSize = {height / 5, height / 5, height};  // the z of the effect goes up
    sparks.gameObject.SetActive(true);
}

namespace {

void MakeElectricPuddle(GameObjectType type, const CatalogueRow&, GameObject& root) {
    if (type != GameObjectType::ElectricPuddle) return;
    root.GetComponent<InteractableGravyObject>()->setRbKinematicOnCollision = true;  // the puddle stays where it lands
    root.AddComponent<Foothold>();
    GameObject& zone = root.AddChild("Current");
    zone.SetLayer(Layer::IgnoreRaycast);
    auto& reach = zone.AddComponent<BoxCollider>();
    reach.SetTrigger(true);
    reach.SetSize({2.4f, 0.8f, 2});
    reach.SetCenter({0, 0.4f, 0});
    auto& puddle = zone.AddComponent<ElectricPuddle>();
    GameObject& sparks = zone.AddChild("Sparks");
    sparks.SetActive(false);
    puddle.electricFxForCharacter = BuildEffect("shock", sparks);
    puddle.damageSound = AddPlacedSound(zone, {.clip = MakeSound("electric", 2), .loop = true, .volume = 0});
}

const ArchetypePart electricPuddles("trap", 300, MakeElectricPuddle);

}  // namespace

}  // namespace game
