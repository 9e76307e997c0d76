#include "online/play/WeaponGravyGun.h"

#include "actors/CombatActorBase.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "modes/roleplay/houses/Property.h"
#include "online/building/BuildingPart.h"
#include "online/building/GameInputHandler.h"
#include "online/play/PushGunThrowObject.h"
#include "online/play/SpawnWallsDetector.h"
#include "online/session/Belongings.h"
#include "online/session/NetLimits.h"
#include "online/session/NetPlayer.h"
#include "player/CrosshairController.h"
#include "player/LocalPlayer.h"
#include "player/ShootButton.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/IVehicle.h"
#include "world/BuildingComponent.h"
#include "world/Mine.h"

namespace game::TarnwickOnline {

// Allows one message a second, as the player may hold the trigger for long.
static bool MayLogAgain() {
    static Static<double> told{-1000};
    if (Time().RealNow() < *told + 1) return false;
    *told = Time().RealNow();
    return true;
}

void WeaponGravyGun::Start() {
    CheckSavedLaserColor();
    UpdateLaserMaterialsColor();
    StartRoutine(ChangeColor(true));
}

void WeaponGravyGun::OnEnable() {
    _lastShootTime = -1000;
    checkBuildingRoutine = StartRoutine(CheckBuildingMode());
    if (red) StartRoutine(ChangeColor(false));  // hides the fire button again, as the gun was put away meanwhile
}

void WeaponGravyGun::OnDisable() {
    blockCheck = false;
    if (buildingMode) SwitchBuildingMode(false);
    if (ShootButton* button = ShootButton::Instance()) button->Show();
}

// --- What the player may take ---

game::InteractableGravyObject* WeaponGravyGun::GetLastTouchedObject(Collider& collider) {
    const auto [entry, isNew] = LastTouchedObjects.try_emplace(Ref<Collider>(collider));
    if (isNew) entry->second = collider.GetComponentInParent<game::InteractableGravyObject>(true);
    return entry->second.Get();
}

bool WeaponGravyGun::MayTake(Collider& collider) {
    if (ModeRules::Current().KeepsThingsApart()) {
        const game::InteractableGravyObject* object = GetLastTouchedObject(collider);
        if (!object || object->holded) return object && object->IsMine();
        const CarEnterTrigger* zone = object->GetComponentInChildren<CarEnterTrigger>(true);
        const bool isForAll = (object->buildingComponent && object->buildingComponent->buildingInstalled) ||
                              (zone && zone->isPublicTransport);
        return isForAll || !BelongsToFriend(object->gameObject) || Property::HasInOwnDoor(object->gameObject);
    }
    const auto [entry, isNew] = TouchedItems.try_emplace(Ref<Collider>(collider));
    if (isNew) entry->second = collider.GetComponentInParent<NetGGItemCore>(true);
    const NetGGItemCore* item = entry->second.Get();
    if (!item) return true;
    const bool tank = item->VehicleCore && item->VehicleCore->Type() == IVehicle::VehicleType::Tank;
    return !tank && !item->GetComponent<GGItem_Actor>() && !item->GetComponent<GGItem_NewConstruction>();
}

// Asks MayTake again, as the beam may have met another collider than the button's ray. A refused object stays with its
// controller.
bool WeaponGravyGun::MayHold(const game::InteractableGravyObject& object, const Component& touched) const {
    const bool planned = object.gameObject.Layer() == Layer::Buildings && object.Tag() == "Buildings";
    const bool otherHand = object.buildingComponent && object.holded && !object.IsMine();
    const auto* vehicle = object.GetComponentInChildren<IVehicle>();  // a tornado has it on a child
    if (object.block || planned || otherHand || (vehicle && vehicle->IsManned())) return false;
    if (object.combatActor && ModeRules::Current().FightsBosses()) return false;
    auto* collider = touched.GetComponentInChildren<Collider>(true);
    return !collider || const_cast<WeaponGravyGun*>(this)->MayTake(*collider);
}

Task<> WeaponGravyGun::Grab(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers) {
    const Ref<WeaponGravyGun> self(this);
    co_await CastSphere(camera, crosshair, layers);
    if (!self) co_return;
    if (isPushGun && SelectedItem && SelectedItem->GetComponent<GGItem_Construction>())
        for (Body* body : SelectedItem->GetComponentsInChildren<Body>()) body->SetUsesGravity(false);
}

void WeaponGravyGun::OnFlung(game::InteractableGravyObject& object) const {
    if (isPushGun) PushGunThrowObject::Give(object);
}

// --- The trigger ---

void WeaponGravyGun::OnFire() {
    constexpr double pause = 0.5;
    if (Time().RealNow() < _lastShootTime + pause) return;
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
    const NetPlayer* player = NetPlayer::Instance();
    GameInputHandler* kit = player ? player->BuildingSystem.Get() : nullptr;
    if (kit && kit->ShowsGhost()) return PlaceConstruction(*kit);
    if (!buildingMode) return PlaceSelected();
    const Ref<BuildingComponent> part = currentBuildingComponent;
    if (!part || part->block) return;
    if (InstallPart())
        ShowShot(GunType::GravyGun, part->transform.Position());
    else
        _lastShootTime = Time().RealNow();
}

// Builds a part of the construction kit where its ghost is.
void WeaponGravyGun::PlaceConstruction(GameInputHandler& kit) {
    const auto* placer = kit.Placer();
    if (!placer || !placer->CanPlacing()) return;
    const Transform& ghost = placer->GetCurrentPreview()->transform;
    const Vector3 place = ghost.Position();
    _lastShootTime = Time().RealNow();
    if (!ModeRules::Current().TryToBuild(place, &ghost.gameObject, ghost.Rotation())) return;
    if (kit.PlacePart()) ShowShot(GunType::GravyGun, place);
}

void WeaponGravyGun::PlaceSelected() {
    GameObjectManager* registry = GameObjectManager::Instance();
    const GameObject* chosen = registry ? registry->CurrentGoForSpawn() : nullptr;
    if (!chosen) {  // the object may still be loading when the player pulls the trigger
        if (MayLogAgain()) LoggerHelper::LogError("Cannot spawn object: prefab is not loaded");
        return;
    }
    RaycastHit hit;
    if (!TryGetHit(hit)) {
        if (MayLogAgain()) {
            LoggerHelper::Log("No target within 40 units");
            TellWhereToAim();
        }
        return;
    }
    const Quaternion rotation = CalculateRotationToCharacter(hit.point);
    if (const auto* outline = chosen->GetComponentInChildren<SpawnWallsDetector>(true);
        outline && !outline->IsNotTouchWalls({hit.point, rotation}))
        return;
    _lastShootTime = Time().RealNow();
    if (!ModeRules::Current().TryToPlace(hit.point) || !TryToBuild(hit.point, chosen, rotation)) return;
    if (NetLimits::CheckReachLimits()) return;
    ShowShot(GunType::GravyGun, hit.point);
    Spawn(hit, rotation);
}

Task<> WeaponGravyGun::Spawn(RaycastHit hit, Quaternion rotation) {
    const Ref<WeaponGravyGun> self(this);
    GameObjectManager* registry = GameObjectManager::Instance();
    ShowBeam(hit.point);
    if (!registry->CurrentItem().roomVehicle.empty()) {
        registry->SpawnRoomVehicle(hit.point, rotation);
        co_return;
    }
    const Ref<GameObject> made(co_await registry->SpawnNewObject(Ref<GameObject>(registry->CurrentGoForSpawn()),
                                                                 hit.point, rotation, true, false));
    auto* mine = made ? made->GetComponent<Mine>() : nullptr;
    if (mine && hit.collider) mine->StickTo(hit);
}

}  // namespace game::TarnwickOnline
