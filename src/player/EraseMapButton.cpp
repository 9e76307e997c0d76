#include "player/EraseMapButton.h"

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "content/CoroutineRunner.h"
#include "content/KelvaryBuilder.h"
#include "content/SaveObject.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/GameStatus.h"
#include "core/ModeRules.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/net/NetworkView.h"
#include "modes/party/FireworksManager.h"
#include "modes/party/Roviro.h"
#include "online/session/Belongings.h"
#include "scene/ErasedWithMap.h"
#include "vehicles/CarController.h"
#include "vehicles/TornadoController.h"
#include "vehicles/craft/FlyController.h"
#include "weapons/MyRope.h"
#include "weapons/Rail.h"
#include "weapons/StickyRocket.h"
#include "world/Balloon.h"
#include "world/Bomb.h"
#include "world/BuildingComponent.h"
#include "world/LooseThing.h"
#include "world/SharedMapThing.h"

namespace game {

namespace {

template <class T> void EraseAll() {
    for (T* each : FindComponents<T>()) EraseMapButton::DestroyObject(&each->gameObject);
}

// In a room each device sees only its own lines.
template <class T> void EraseLines() {
    for (T* each : FindComponents<T>())
        if (ModeRules::Current().MayErase(each->gameObject)) Destroy(each->gameObject);
}

}  // namespace

void EraseMapButton::Click() {
    if (reloading) return;
    reloading = true;
    Veltro::Server::API::CoroutineRunner::Instance().StartRoutine(Reload());
    fromButton = true;
    StartEraseCoroutine();
}

Routine EraseMapButton::Reload() {
    const Ref<EraseMapButton> button(this);
    co_await Seconds(2);
    if (button) button->reloading = false;
}

void EraseMapButton::StartEraseCoroutine() {
    StopEraseCoroutine();
    running = StartRoutine(EraseInPortions());
}

Routine EraseMapButton::EraseInPortions() {
    for (int portion = 0; portion < 6; ++portion) {
        ErasePortion(portion);
        if (portion < 5) co_await NextFrame();
    }
}

void EraseMapButton::EraseInstant() {
    for (int portion = 0; portion < 6; ++portion) ErasePortion(portion);
}

void EraseMapButton::DestroyObject(GameObject* object) {
    if (!object || !ModeRules::Current().MayErase(*object) || !IsOwnThing(*object)) return;
    TakeAwayOwn(*object);
}

void EraseMapButton::EraseThing(GameObject& thing) {
    if (!GameStatus::IsOnline() || IsShared(thing))
        DestroyObject(&thing);
    else if (ModeRules::Current().MayErase(thing))
        Destroy(thing);
}

// Returns all actors, including those that are hidden while they teleport or sing.
static std::vector<CombatActorBase*> AllActors() {
    std::vector<CombatActorBase*> all = FindComponents<CombatActorBase>();
    if (const auto* list = ActorsController::Instance())
        for (const auto& actor : list->CombatActors)
            if (actor && !actor->gameObject.ActiveInHierarchy()) all.push_back(actor.Get());
    for (const auto* figure : FindComponents<Code::Logic::DedevuzMod::Roviro>(true))
        if (figure->PlacedOnSpot && figure->Actor() && !figure->gameObject.ActiveInHierarchy())
            all.push_back(figure->Actor());
    return all;
}

void EraseMapButton::EraseActors() {
    for (CombatActorBase* actor : AllActors()) {
        const NetworkView* view = actor->GetComponentInParent<NetworkView>(true);
        const bool manikin = actor->interactableGravyObject && actor->interactableGravyObject->manikin;
        if (manikin || (view && !IsOwnThing(actor->gameObject)) || (fromButton && actor->mazeMonster) ||
            !ModeRules::Current().MayErase(actor->gameObject))
            continue;
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::DestroyMe, actor, {},
                                                         Target::All.Buffered());
    }
}

void EraseMapButton::EraseVehicles() {
    for (Trundor::CarController* car : FindComponents<Trundor::CarController>()) {
        if (car->IsWeapon || car->IsPublicTransport() || car->GetComponent<LooseThing>()) continue;
        // Things of the map stay when the player begins anew, since the map makes them only once.
        if (!fromButton && car->GetComponentInParent<SharedMapThing>(true)) continue;
        if (car->isCharacter) {
            const auto* rider = car->GetComponentInParent<CombatActorBase>(true);
            const bool manikin = rider && rider->interactableGravyObject && rider->interactableGravyObject->manikin;
            auto* tornado = car->GetComponentInParent<TornadoController>(true);
            if (!rider || manikin) {
                if (tornado && !tornado->NonRemovableFromClearButton) EraseThing(tornado->gameObject);
                continue;
            }
        }
        DestroyObject(&car->gameObject);
    }
    // Vehicles that are no cars exist only in rooms.
    for (IVehicle* vehicle : FindComponents<IVehicle>())
        if (GameStatus::IsOnline() && !dynamic_cast<Trundor::CarController*>(vehicle))
            DestroyObject(&dynamic_cast<Component&>(*vehicle).gameObject);
    for (GameObject* object : GameObject::FindAllWithTag("Buildings")) {
        const auto* part = object->GetComponentInParent<BuildingComponent>(true);
        if (!part || part->buildingInstalled) DestroyObject(object);
    }
}

// Erases placed things of all kinds that have no rule of their own.
void EraseMapButton::ErasePlaced(GameObjectManager& registry) {
    for (const Ref<GameObject>& object : std::exchange(registry.placed, {})) {
        if (!object) continue;
        const bool ruled = object->GetComponentInParent<CombatActorBase>(true) ||
                           object->GetComponentInParent<Trundor::CarController>(true) ||
                           object->GetComponentInParent<BuildingComponent>(true) ||
                           object->GetComponentInParent<ErasedWithMap>(true);
        if (!ruled) DestroyObject(object.Get());
        if (object) registry.placed.push_back(object);  // protected now, but perhaps not at the next clearing
    }
}

void EraseMapButton::ErasePortion(int portion) {
    GameObjectManager* registry = GameObjectManager::Instance();
    ActorsController* actors = ActorsController::Instance();
    switch (portion) {
        case 0:
            EraseAll<KelvaryBuilder>();
            if (auto* fireworks = Logic::Fireworks::FireworksManager::Instance()) fireworks->RemoveAllFireworks();
            break;
        case 1:
            EraseActors();
            if (GameStatus::IsOnline())
                Wreckage::ClearOwn();
            else if (registry)
                for (const Ref<GameObject>& object : std::exchange(registry->garbage, {})) DestroyObject(object.Get());
            break;
        case 2:
            EraseAll<Balloon>();
            EraseVehicles();
            if (actors)
                for (const Ref<CombatActorBase>& actor : std::vector(actors->DeadActors))
                    if (actor) DestroyObject(&actor->gameObject);
            break;
        case 3:
            EraseLines<MyRope>();
            EraseLines<Rail>();
            EraseAll<Bomb>();
            break;
        case 4:
            EraseAll<FlyController>();
            for (ErasedWithMap* rest : FindComponents<ErasedWithMap>())
                if (!rest->StaysOnErase()) DestroyObject(&dynamic_cast<Component&>(*rest).gameObject);
            if (registry) ErasePlaced(*registry);
            break;
        default:
            for (StickyRocket* rocket : FindComponents<StickyRocket>()) {
                if (!rocket->connectedBody)
                    EraseThing(rocket->gameObject);
                else if (ModeRules::Current().MayErase(rocket->gameObject))
                    // The rocket exists on this device only, and the thing that it sticks to may be protected.
                    Destroy(rocket->gameObject);
            }
            if (actors) actors->DeadActors.clear();
            fromButton = false;
            OnErase->Raise();
    }
}

}  // namespace game
