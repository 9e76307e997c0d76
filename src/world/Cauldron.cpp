#include "world/Cauldron.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/Catalogue.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Coroutine.h"
#include "engine/nav/NavObstacle.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/ParticleEffect.h"
#include "modes/party/FireworksManager.h"
#include "player/CharacterHealth.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/MyRope.h"
#include "weapons/Rail.h"
#include "world/Bomb.h"
#include "world/CarKamikadze.h"

namespace game {

namespace {

// Looks for the component on the object itself and below it, then above it.
template <class T> T* FindAround(const Component& from) {
    if (T* found = from.GetComponentInChildren<T>(true)) return found;
    return from.GetComponentInParent<T>(true);
}

void RemoveRopes(const CombatActorBase& actor) {
    const InteractableGravyObject* thing = actor.interactableGravyObject.Get();
    if (!thing) return;
    for (const Ref<MyRope>& rope : std::vector(thing->ropes))
        if (rope) Destroy(rope->gameObject);
}

}  // namespace

void Cauldron::Take(Collider& other, bool entered) {
    if (other.IsTrigger() || other.transform.Parent() == &transform) return;
    if (transform.Parent() && other.transform.Parent() == transform.Parent()) return;
    PlayerBody* player = PlayerBody::Above(other);
    if (entered && muzzleFlash && !player) muzzleFlash->Emit();
    if (player) return Drown(*player);
    if (other.Layer() == Layer::Default || other.Layer() == Layer::Garbage) return;
    if (other.Layer() == Layer::AllyShots || other.Tag() == "Bombs")
        if (Bomb* bomb = other.GetComponentInParent<Bomb>()) return bomb->GoOff(Vector3::Up);
    if (other.GetComponentInParent<Cauldron>(true)) return;
    auto* thing = FindAround<InteractableGravyObject>(other);
    if (thing && !StandsBeside(*thing)) Swallow(*thing);
}

// Wide actors who walk past touch the brew with their belly or their arms.
bool Cauldron::StandsBeside(const InteractableGravyObject& thing) const {
    const CombatActorBase* actor = thing.combatActor.Get();
    if (!actor || actor->transform.Position().y > transform.Position().y + foot) return false;
    return !actor->Ragdoll() || !actor->Ragdoll()->IsRagdolled();
}

void Cauldron::Drown(PlayerBody& player) {
    if (!player.IsAlive()) return;
    player.TakeHit(
        {.amount = 9999, .cause = TarnwickOnline::DamageCause::Map, .by = *this, .countedBy = Hit::Device::Victim});
}

void Cauldron::Swallow(InteractableGravyObject& thing) {
    if (auto* kamikaze = thing.GetComponentInChildren<CarKamikadze>(true)) return kamikaze->Explode();
    CombatActorBase* actor = FindAround<CombatActorBase>(thing);
    if (actor && !actor->inRoom && TakeRider(*actor)) return;
    GameObject& target = actor ? actor->gameObject : thing.gameObject;
    std::erase_if(_objectsWaitingToDestroy, [](const Ref<GameObject>& object) { return !object; });
    if (std::ranges::count(_objectsWaitingToDestroy, Ref<GameObject>(target))) return;
    _objectsWaitingToDestroy.emplace_back(target);
    EndRide(thing);
    auto* firework = thing.GetComponent<Logic::Fireworks::IFirework>();
    auto* fireworks = Logic::Fireworks::FireworksManager::Instance();
    if (firework && fireworks) fireworks->RemoveFirework(*firework);
    if (actor) {
        RemoveRopes(*actor);
        actor->Die(true);
    }
    StartRoutine(DelayDestroy(Ref<GameObject>(target)));
}

bool Cauldron::TakeRider(CombatActorBase& actor) {
    if (!actor.posses) return false;
    if (auto* rider = CharacterHealth::Instance()) rider->TakeDamageDisabled(rider->maxHealth);
    if (actor.health) actor.health->TakeHit({.amount = actor.health->currentHp, .by = *this});
    if (LocalPlayer* player = LocalPlayer::Instance()) player->DiedFromFall = true;
    return true;
}

// Kills the player if he sits in this vehicle.
void Cauldron::EndRide(InteractableGravyObject& thing) {
    const auto* vehicle = thing.GetComponentInChildren<IVehicle>(true);
    ViewController* view = ViewController::Instance();
    if (!vehicle || !view || view->vehicle != vehicle) return;
    view->ActivateCharacter(false);
    if (LocalPlayer* player = LocalPlayer::Instance()) Drown(*player);
}

Routine Cauldron::DelayDestroy(Ref<GameObject> object) {
    co_await Seconds(0.1f);
    if (object) Remove(*object);
}

namespace {

// Makes the cauldron of the catalogue swallow what falls into its brew.
void AddBrew(GameObjectType type, const CatalogueRow&, GameObject& root) {
    if (type != GameObjectType::Cauldron) return;
    auto& brew = root.AddComponent<BoxCollider>();
    brew.SetTrigger(true);
    brew.SetCenter({0, 1.36f, 0});
    brew.SetSize({0.8f, 0.6f, 0.8f});
    GameObject& splash = root.AddChild("Splash", {0, 1.1f, 0});
    BuildEffect("brew-splash", splash);
    auto& sound = AddPlacedSound(splash, {.clip = MakeSound("water", 5), .playOnWake = false, .minDistance = 4});
    auto& flash = splash.AddComponent<MuzzleFlash>();
    flash.emitSound = sound;
    auto& cauldron = root.AddComponent<Cauldron>();
    cauldron.muzzleFlash = flash;
    cauldron.foot = 0.7f;
    // Keeps people who walk about so far away that no arm reaches into the brew, even if the cauldron is overturned.
    auto& obstacle = root.AddComponent<NavObstacle>();
    obstacle.center = Vector3::Up;
    obstacle.size = Vector3::One * 2;
}
const ArchetypePart brew("bomb", 310, AddBrew);

}  // namespace

}  // namespace game
