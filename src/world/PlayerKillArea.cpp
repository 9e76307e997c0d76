#include "world/PlayerKillArea.h"

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "modes/arena/KillOrDieController.h"
#include "player/CharacterHealth.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/TornadoController.h"
#include "vehicles/craft/FlyController.h"
#include "world/CarKamikadze.h"

namespace game {

namespace {

void NoteFall() {
    if (LocalPlayer* player = LocalPlayer::Instance()) player->DiedFromFall = true;
}

}  // namespace

void PlayerKillArea::KillOnce(LocalPlayer& player) {
    if (!player.IsAlive()) return;
    player.TakeHit({.amount = IsShared(player.TargetTransform().gameObject) ? 1000 : player.MaxHitPoints(),
                    .cause = TarnwickOnline::DamageCause::FallDamage,
                    .by = *this,
                    .countedBy = Hit::Device::Victim});
    if (!player.IsAlive()) NoteFall();
}

void PlayerKillArea::Update() {
    LocalPlayer* player = checkFall && KillOrDieController::Instance() ? LocalPlayer::Instance() : nullptr;
    if (player && IsShared(player->TargetTransform().gameObject) && player->TargetTransform().Position().y <= 0)
        KillOnce(*player);
}

void PlayerKillArea::OnTriggerEnter(Collider& other) {
    if (other.IsTrigger()) return;
    LocalPlayer* player = LocalPlayer::Instance();
    if (player && LocalPlayer::Is(other) && player->TargetTransform().gameObject.ActiveInHierarchy())
        return KillOnce(*player);
    const auto* tornado = other.GetComponentInParent<TornadoController>();
    auto* car = tornado ? tornado->GetComponentInChildren<Trundor::CarController>(true)
                        : other.GetComponentInParent<Trundor::CarController>();
    if (car && (tornado || !car->isCharacter)) return Wreck(*car);
    if (auto* craft = other.GetComponentInParent<FlyController>()) {
        const bool lived = player && player->IsAlive();
        craft->TakeHit({.amount = 1000, .countedBy = Hit::Device::Victim});
        if (LocalPlayer* pilot = LocalPlayer::Instance(); lived && pilot && !pilot->IsAlive()) NoteFall();
        return;
    }
    auto* ridden = other.GetComponent<CombatActorBase>();
    if (!ridden || ridden->inRoom || !ridden->posses || !ridden->health) return;
    if (auto* rider = CharacterHealth::Instance()) rider->TakeDamageDisabled(rider->maxHealth);
    ridden->health->TakeHit({.amount = ridden->health->currentHp, .countsForPlayer = false, .by = *this});
    NoteFall();
}

void PlayerKillArea::Wreck(Trundor::CarController& car) {
    if (!DecidesFor(car.gameObject)) return;
    if (car.GetComponentInChildren<CarKamikadze>(true) && car.playerIn) {
        if (ViewController* view = ViewController::Instance()) view->ExplodeCarKamikadze();
        return;
    }
    LocalPlayer* driver = car.playerIn && !IsShared(car.gameObject) ? LocalPlayer::Instance() : nullptr;
    // The explosion throws the driver out and kills him. A tornado doesn't explode.
    CustomGameplayTools::InvokeActionForAllGameTypes(&Trundor::CarController::Damage, &car, {1000.0f});
    if (auto* health = driver && driver->IsAlive() ? CharacterHealth::Instance() : nullptr)
        health->TakeDamageDisabled(health->maxHealth);
    if (driver && !driver->IsAlive()) driver->DiedFromFall = true;
}

namespace {

// Makes an area of one cubic metre. Maps scale it.
GameObject* MakeKillArea() {
    GameObject& area = GameObject::CreateTemplate("KillArea");
    area.SetLayer(Layer::IgnoreRaycast);
    area.AddComponent<BoxCollider>().SetTrigger(true);
    area.AddComponent<PlayerKillArea>();
    return &area;
}

const ResourceMaker<GameObject> killArea("Prefabs/World/KillArea", MakeKillArea);

}  // namespace

}  // namespace game
