// Health, fire and the end of a car, and who it belongs to in a room.

#include <cmath>

#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/ShownName.h"
#include "engine/ui/Text.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "player/CharacterHealth.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/CarExplosion.h"
#include "vehicles/SeatedPlayers.h"
#include "world/CarKamikadze.h"

namespace game::Trundor {

void CarController::ShowHealth() {
    if (_healthLabel) _healthLabel->SetText(std::to_string(std::lrint(health)));
}

void CarController::TakeHit(const Hit& hit) {
    // Shots do no harm to a weapon that stands still, and a blast hurts the actor who is ridden, not his saddle.
    const bool harmed = hit.blast ? !isCharacter : !IsWeapon;
    if (harmed) hit.Tell(*this, &CarController::Damage, {hit.amount}, Target::All.Buffered());
}

// The car burns on every device, but only the one that moves it counts the damage.
void CarController::TakeFireDamage() {
    if (IsSimulatedHere()) CustomGameplayTools::InvokeActionForAllGameTypes(&CarController::Damage, this, {10.0f});
}

// Sets off the charge of a car that is driven from afar, as its driver must survive. Returns false if there is none.
static bool SetOffCharge(const CarController& car) {
    auto* charge = car.IsManned() ? car.GetComponent<CarKamikadze>() : nullptr;
    if (!charge || charge->Explodes()) return false;
    charge->Explode();
    return true;
}

void CarController::Damage(float hitPoints, const CallInfo& info) {
    if (IsShared(gameObject)) {
        health = std::clamp(health - hitPoints, 0.0f, 100.0f);
        ShowHealth();
        if (health <= 0 && !info.replayed && !SetOffCharge(*this)) DestroyMe();
        return;
    }
    health -= hitPoints;
    if (health > 0 || SetOffCharge(*this)) return;
    if (playerIn)
        if (auto* player = CharacterHealth::Instance()) player->TakeDamage(99999);
    if (carExplosion) carExplosion->gameObject.SetActive(true);
}

// Each device shows the wreck. Only the one that moves the car kills the players inside and removes the car.
void CarController::DestroyMe() {
    if (std::exchange(blockActivateCharacterOnDestroy, true)) return;
    const bool decides = IsSimulatedHere();
    if (decides && Seats) KillSeated(*this, *Seats);
    if (carExplosion) carExplosion->gameObject.SetActive(true);
    if (decides) Remove(gameObject);
}

// --- In a room ---

void CarController::WakeNamePlate() {
    _namePlateComponent = Ref<TarnwickOnline::bl_NamePlateDrawer>(GetComponent<TarnwickOnline::bl_NamePlateDrawer>());
    if (_namePlateComponent) _namePlateComponent->SetEnabled(false);
}

void CarController::ShowNamePlate() {
    if (_namePlateComponent && Seats) _namePlateComponent->ShowSeated(*Seats);
}

void CarController::SetNamePlate(const std::string& nickname) {
    if (_namePlateComponent) _namePlateComponent->SetName(ShownName(nickname, "Player"));
}

}  // namespace game::Trundor
