#include "catalogue/WeaponGravyGun.h"

#include "actors/CombatActorBase.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "core/ModeRules.h"
#include "core/PlayerPrefsSaves.h"
#include "engine/base/Log.h"
#include "engine/physics/PhysicsWorld.h"
#include "menu/HamsterEventManager.h"
#include "player/Character.h"
#include "player/ShootButton.h"
#include "player/Tutorial.h"
#include "services/AnalticsManager.h"
#include "world/BuildingComponent.h"
#include "world/Mine.h"

namespace game {

using Ombrevo::Kestrune::Character;

Ref<WeaponGravyGun> WeaponGravyGun::Instance() {
    if (!*instance) instance = Ref<WeaponGravyGun>(FindComponent<WeaponGravyGun>(true));
    return *instance;
}

void WeaponGravyGun::Start() {
    CheckSavedLaserColor();
    UpdateLaserMaterialsColor();
    StartRoutine(ChangeColor(true));
    Weapon::Start();
}

void WeaponGravyGun::OnEnable() {
    checkBuildingRoutine = StartRoutine(CheckBuildingMode());
    if (red) StartRoutine(ChangeColor(false));  // hides the fire button again, as the gun was put away meanwhile
}

void WeaponGravyGun::OnDisable() {
    blockCheck = false;
    if (buildingMode) SwitchBuildingMode(false);  // building mode may have begun while the gun was being put away
    if (ShootButton* button = ShootButton::Instance()) button->Show();
}

// --- Placement ---

void WeaponGravyGun::Fire(float) {
    const Ref<Character> player = Character::Instance();
    if (!player || !player->gameObject.ActiveInHierarchy()) return;
    if (buildingMode) {
        InstallPart();
        return;
    }
    RaycastHit hit;
    if (!TryGetHit(hit)) {
        Log::Info("No target within 40 units");  // an old text: the ray is 200 m long
        const GameObjectManager* registry = GameObjectManager::Instance();
        if (registry && registry->CurrentGoForSpawn()) TellWhereToAim();
        return;
    }
    PlaceObject(hit);
}

Task<> WeaponGravyGun::PlaceObject(RaycastHit hit) {
    GameObjectManager* registry = GameObjectManager::Instance();
    if (!registry || !registry->CurrentGoForSpawn()) co_return;
    const GameObjectType type = registry->CurrentType();
    const Ref<GameObject> original(registry->CurrentGoForSpawn());
    const Quaternion rotation = CalculateRotationToCharacter(hit.point);
    if (!TryToBuild(hit.point, original.Get(), rotation) || !ModeRules::Current().TryToPlace(hit.point)) co_return;
    UserFirstStepsTracker::CompleteStep(UserFirstStepsTracker::StepType::Step_2_SpawnMob);
    const Ref<GameObject> made(co_await registry->SpawnNewObject(original, hit.point, rotation, true, false));
    if (!made) co_return;
    if (auto* mine = made->GetComponent<Mine>(); mine && hit.collider) mine->StickTo(hit);
    ShowBeam(hit.point);
    const CombatActorBase* actor = made->GetComponent<CombatActorBase>();
    if (!actor) co_return;
    PlayerPrefsSaves::SaveFirstSpawn(NameOf(type));
    OnSpawnedActor->Raise();
    Tutorial::Did(Tutorial::Action::PlaceSomebody);
    const bool counts = actor->typeOfActor == TypeOfActor::Vorlims || actor->typeOfActor == TypeOfActor::Allias ||
                        actor->typeOfActor == TypeOfActor::Enemies;
    if (HamsterEventManager* event = HamsterEventManager::Instance(); event && counts)
        event->AddSpawnedCount(NameOf(type));
}

}  // namespace game
