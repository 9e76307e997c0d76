#include "player/RespawnButton.h"

#include "actors/CombatActorBase.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/GameStatus.h"
#include "core/Ground.h"
#include "core/ModeRules.h"
#include "engine/base/World.h"
#include "engine/ui/Text.h"
#include "modes/party/maze/MazeMonster.h"
#include "modes/party/maze/MazeSpawner.h"
#include "online/session/NetPlayer.h"
#include "player/ChangeWeaponPanel.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/DeathObject.h"
#include "player/EraseMapButton.h"
#include "player/MainUIManager.h"
#include "player/ShootButton.h"
#include "player/ViewController.h"
#include "player/iOSSaves.h"
#include "scene/DefaultObjectSpawner.h"
#include "scene/Map.h"
#include "scene/PauseManager.h"
#include "services/AdsManager.h"
#include "services/CloudAnalyticManager.h"
#include "vehicles/CarController.h"
#include "vehicles/GameController.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/JeckPackBahavior.h"
#include "weapons/Movement.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/WeaponHolder.h"
#include "weapons/magic/SelectSpellsPanel.h"
#include "world/Bomb.h"

namespace game {

using Ombrevo::Kestrune::Character;
using Ombrevo::Kestrune::WeaponType;

namespace {

void TakeBackBody(DeathObject* death) {
    if (!death || !death->DeathObj) return;
    Transform& body = death->DeathObj->GetTransform();
    body.SetParent(&death->transform);
    body.SetLocalPosition(Vector3::Zero);
}

void EndExplosions() {
    for (Bomb* bomb : FindComponents<Bomb>()) {
        if (!bomb->active) continue;
        if (bomb->explosive) Destroy(*bomb->explosive);
        Destroy(bomb->gameObject);
    }
}

void CalmActors(bool mazeMonstersToo) {
    for (CombatActorBase* actor : FindComponents<CombatActorBase>())
        if (!actor->dead && (mazeMonstersToo || !actor->mazeMonster)) actor->Deactivate();
}

// The player may have crouched at the moment of death.
void StandUp(Character& player) {
    if (player.movement) player.movement->TryCrouch(false);
}

// Vehicles were switched off when the player died.
void LetDriveAgain() {
    if (auto* vehicles = Trundor::GameController::Instance()) vehicles->gameObject.SetActive(true);
}

// Returns false in modes without guns, and in those where fists or a role decide what the player holds.
bool MayGetLauncher() {
    const RulesInForce& rules = ModeRules::Current();
    return !rules.IsBareHanded() && !rules.HasRoles() && rules.HasGuns();
}

WeaponType InHandsAfterDeath(bool withBazooka) {
    if (ModeRules::Current().IsBareHanded()) return WeaponType::EmptyHands;
    return withBazooka && MayGetLauncher() ? WeaponType::RocketLauncher : WeaponType::GravyGun;
}

// Puts the player back to the start, if the mode wants it. The short pause keeps physics from hurting or pushing the
// player meanwhile.
void ReturnToStart(Character& player) {
    if (!ModeRules::Current().RevivesAtStart()) return;
    const Transform* start = nullptr;
    if (iOSSaves::LastGameType() != Map::GameType::Editor) {
        if (const auto map = Map::Instance()) start = map->PlayerSpawnPointMission();
    } else if (GameObject* points = GameObject::Find("spawnPoints"); points && points->GetTransform().ChildCount()) {
        start = points->GetTransform().Children().front();
    }
    if (start) player.SetPosition(start->Position());
    if (PauseManager* pause = PauseManager::Instance()) {
        pause->PauseApplication();
        pause->PlayApplication();
    }
}

}  // namespace

// Without a launcher, the second button does the same as the first in a room and is hidden. Offline it still leaves the
// map as it is.
void RespawnButton::OnEnable() {
    if (!withBazooka || MayGetLauncher()) return;
    if (GameStatus::IsOnline())
        gameObject.SetActive(false);
    else if (Text* label = GetComponentInChildren<Text>(true))
        label->SetText("Go on here");
}

void RespawnButton::RespawnInRoom() {
    if (!std::exchange(firstRespawned, true)) CloudAnalyticManager::LogEvent("player_respawned");
    if (const auto hud = MainUIManager::Instance()) hud->SetActiveDeathScreen(false);
    LocalPlayer::OnRespawnAsked->Raise();
    NetPlayer* player = withBazooka && MayGetLauncher() ? NetPlayer::Instance() : nullptr;
    if (!player) return;
    player->PickUpLoot(TarnwickOnline::LootType::Launcher_0);
    player->SetFullAmmo();
}

void RespawnButton::Click() {
    if (GameStatus::IsOnline()) return RespawnInRoom();
    const auto player = Character::Instance();
    if (!player) return;
    _deadInStationaryWeapon = false;
    if (player->characterHealth) player->characterHealth->immortal = true;
    TakeBackBody(deathObject.Get());
    if (deathObject) deathObject->Hide();
    if (ViewController* view = ViewController::Instance()) {
        const auto& car = view->activeCarController;
        _deadInStationaryWeapon = car && car->playerIn && car->IsWeapon;
        view->ActivateCharacter(false);
        view->ResetTargetToDefault();
    }
    if (!withBazooka || player->DiedFromFall) player->SetPosToSpawnPoint();
    Respawn();
}

void RespawnButton::Respawn() {
    const auto player = Character::Instance();
    if (!player) return;
    CloudAnalyticManager::TryTriggerEvent("player_respawned");
    EndExplosions();
    if (ShootButton* button = ShootButton::Instance()) button->CancellPress();
    LetDriveAgain();
    withBazooka ? GoOnHere() : StartAnew();
    // A weapon that the player mans has hit points of its own, and may be the newest instance.
    for (CharacterHealth* health : {player->characterHealth.Get(), CharacterHealth::Instance()})
        if (health) health->immortal = true;
    if (player->characterHealth) player->characterHealth->SetHp(100);
    player->gameObject.SetActive(true);
    if (player->movement) player->movement->ApplyVelocity(Vector3::Zero);
    StandUp(*player);
    const WeaponType weapon = InHandsAfterDeath(withBazooka);
    Arm(weapon);
    if (const auto jetpack = JeckPackBahavior::Instance()) jetpack->SetFull();
    for (WeaponHolder* holder : FindComponents<WeaponHolder>(true)) holder->gameObject.SetActive(true);
    if (const auto hud = MainUIManager::Instance()) hud->SetActiveDeathScreen(false);
    if (MainKelvaryPanel* panel = MainKelvaryPanel::Instance()) panel->Hide();
    if (SelectSpellsPanel* spells = SelectSpellsPanel::Instance()) spells->OnChangedWeapon(weapon);
    player->DiedFromFall = false;
    LocalPlayer::OnSpawned->Raise(*player);
}

void RespawnButton::GoOnHere() {
    Character& player = *Character::Instance();
    if (!_deadInStationaryWeapon)
        if (const auto ground = FindFooting(player.transform.Position(), 10)) player.SetPosition(*ground);
    ReturnToStart(player);
    CalmActors(false);
    OnRespawnedWithBazooka->Raise();
}

void RespawnButton::StartAnew() {
    if (auto* eraser = FindComponent<EraseMapButton>(true)) eraser->EraseInstant();
    if (auto* maze = FindComponent<MazeSpawner>()) maze->SpawnAllMonsters();
    for (DefaultObjectSpawner* spawner : FindComponents<DefaultObjectSpawner>()) {
        if (spawner->spawnedObject) Destroy(*spawner->spawnedObject);
        spawner->Respawn();
    }
    OnRespawned->Raise();
}

void RespawnButton::Arm(WeaponType weapon) {
    Character& player = *Character::Instance();
    player.OnTryInventoryNext(weapon, true);
    if (ChangeWeaponPanel* panel = ChangeWeaponPanel::Instance())
        panel->SetDefaultWeaponType(weapon == WeaponType::GravyGun ? panel->defaultWeaponForStart : weapon);
    player.SetAmunitionFullAll();
    player.SetActiveAllMagazines();
    if (weapon == WeaponType::RocketLauncher) {
        player.PlayReloadAnimation();
        return;
    }
    player.AnimationEndedReload();
    if (auto* handgun = player.inventory ? player.inventory->GetWeaponByIndex(1) : nullptr) handgun->SetSlideBack(0);
}

// --- Going on at the place of death ---

void ContinueWithBazookaButton::Click() {
    AdsManager::ShowRewardedAd(
        [button = Ref<ContinueWithBazookaButton>(this)] {
            if (button) button->Respawn();
        },
        {}, "Respawn", "bazooka", false);
}

void ContinueWithBazookaButton::Respawn() {
    const auto player = Character::Instance();
    if (!player) return;
    if (!deathObject) deathObject = Ref<DeathObject>(FindComponent<DeathObject>());
    TakeBackBody(deathObject.Get());
    EndExplosions();
    if (ShootButton* button = ShootButton::Instance()) button->CancellPress();
    LetDriveAgain();
    if (ViewController* view = ViewController::Instance()) view->ActivateCharacter(false);
    ReturnToStart(*player);
    if (std::exchange(player->DiedFromFall, false))
        player->SetPosToSpawnPoint();  // without this the player would go on falling
    const WeaponType weapon = InHandsAfterDeath(true);
    CharacterHealth* health = CharacterHealth::Instance();
    if (health) health->SetHp(100);
    CalmActors(true);
    for (MazeMonster* monster : FindComponents<MazeMonster>()) monster->asleep = true;
    player->gameObject.SetActive(true);
    StandUp(*player);
    if (health) health->immortal = true;
    if (const auto hud = MainUIManager::Instance()) hud->SetActiveDeathScreen(false);
    if (deathObject) deathObject->gameObject.SetActive(false);
    if (player->inventory && player->inventory->GetEquippedIndex() != int(weapon)) player->OnTryInventoryNext(weapon);
    player->SetAmmunitionFull();
    if (weapon == WeaponType::RocketLauncher) player->PlayReloadAnimation();
    if (spawnMenu) spawnMenu->SetActive(false);
    LocalPlayer::OnSpawned->Raise(*player);
}

}  // namespace game
