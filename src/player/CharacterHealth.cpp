#include "player/CharacterHealth.h"

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/kinds/Drone.h"
#include "catalogue/WeaponGravyGun.h"
#include "content/SaveManager.h"
#include "core/GameStatus.h"
#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "player/Character.h"
#include "player/DeathObject.h"
#include "player/LocalPlayer.h"
#include "player/MainUIManager.h"
#include "player/PlayerMorphHandler.h"
#include "player/ViewController.h"
#include "scene/PauseManager.h"
#include "vehicles/CarController.h"
#include "vehicles/GameController.h"
#include "vehicles/TrainButton.h"

namespace game {

using Ombrevo::Kestrune::Character;

namespace {

bool FliesFreely() {
    const auto player = Character::Instance();
    return player && player->freeCamMode;
}

}  // namespace

void CharacterHealth::Wake() {
    if (immortal) immortalForever = true;
    actorHealth = Ref<CombatActorHealth>(GetComponentInParent<CombatActorHealth>(true));
    // The hit points of a mount or of a weapon don't become the player's.
    if (!actorHealth && !GetComponent<Trundor::CarController>()) instance = Ref<CharacterHealth>(this);
}

void CharacterHealth::Start() {
    health = maxHealth;
    SetTxtHp();
}

// Ends the protection after a respawn when the player gets into a vehicle, where its time would stand still.
void CharacterHealth::OnDisable() {
    immortal = false;
    t = 0;
}

void CharacterHealth::Update() {
    if (immortal && !immortalForever) {
        if (t < 2) {
            t += Time().Delta();
        } else {
            t = 0;
            immortal = false;
        }
    }
    SetTxtHp();
}

void CharacterHealth::SetTxtHp() {
    const Ref<MainUIManager> hud = MainUIManager::Instance();
    if (GameStatus::IsOnline() || !hud) return;
    const std::string text = std::to_string(Math::RoundToInt(std::max(health, 0.0f)));
    for (const Ref<Text>& label : hud->healthTmp)
        if (label) label->SetText(text);
}

bool CharacterHealth::IsProtected() const {
    return immortal || immortalForever || *SaveManager::isLoading || PauseManager::ProtectsPlayer() || FliesFreely() ||
           (actorHealth && actorHealth->immortal) || ModeRules::Current().IsSafeAt(transform.Position());
}

void CharacterHealth::Lose(float value) {
    health = float(Math::Round(health - value, 1));
    SetTxtHp();
}

void CharacterHealth::TakeDamage(float value, GameObject* sender) {
    if (IsProtected() || !IsActiveAndEnabled()) return;
    Lose(value);
    if (!died) SendDamageEvent(value, sender);
    if (health <= 0) Death();
}

void CharacterHealth::TakeDamageDisabled(float value) {
    if (IsProtected()) return;
    Lose(value);
    if (health <= 0) Death();
}

void CharacterHealth::SendDamageEvent(float damage, GameObject* sender) {
    OnDamageReported->Raise({damage, Ref<GameObject>(sender ? *sender : gameObject)});
}

void CharacterHealth::Death() {
    if (immortal || died || FliesFreely()) return;
    if (PlayerMorphHandler* morph = PlayerMorphHandler::Instance(); morph && morph->IsMorphed())
        morph->TransformToDefault();
    if (auto* train = FindComponent<TrainButton>()) train->ForceStop();
    OnDied();
    died = true;
    if (LocalPlayer* player = LocalPlayer::Instance()) LocalPlayer::OnDied->Raise(*player);
    const Ref<MainUIManager> hud = MainUIManager::Instance();
    if (hud && hud->transform.Parent()) hud->transform.Parent()->gameObject.SetActive(true);
    const ViewController* view = ViewController::Instance();
    if (!view || !view->activeCarController) ShowBody();
    if (hud) hud->SetActiveDeathScreen(true);
    if (auto* vehicles = Trundor::GameController::Instance()) vehicles->gameObject.SetActive(false);
    if (const Ref<WeaponGravyGun> gun = WeaponGravyGun::Instance()) gun->SwitchBuildingMode(false);
    for (Drone* drone : FindComponents<Drone>()) drone->Die();
    if (ActorsController* actors = ActorsController::Instance()) {
        const auto all = actors->CombatActors;
        for (const Ref<CombatActorBase>& actor : all) {
            if (!actor) continue;
            actor->WasActive = false;
            actor->Deactivate();
        }
    }
    const auto* car = GetComponent<Trundor::CarController>();
    if (!car || !car->IsWeapon) gameObject.SetActive(false);
}

void CharacterHealth::ShowBody() {
    if (!deathObject) deathObject = Ref<DeathObject>(FindComponent<DeathObject>(true));
    if (!deathObject) return;
    deathObject->transform.SetPose(transform.Position(), transform.Rotation());
    deathObject->Show();
}

void CharacterHealth::Revive() {
    died = false;
    health = maxHealth;
}

void CharacterHealth::SetHp(int value) {
    if (maxHealth == float(value)) died = false;
    health = float(value);
}

void CharacterHealth::SetMaxHp(int value) {
    health = float(Math::RoundToInt(health / maxHealth * float(value)));
    maxHealth = float(value);
}

void CharacterHealth::AddHp(int amount) {
    if (!died) health = Math::Clamp(health + float(amount), 0, maxHealth);
}

}  // namespace game
