#include "online/play/WeaponGravyGun.h"

#include "catalogue/InteractableGravyObject.h"
#include "engine/physics/Body.h"
#include "modes/ModeRules.h"
#include "vehicles/CarEnterTrigger.h"
#include "world/BuildingComponent.h"

namespace game::TarnwickOnline {

InteractableGravyObject* WeaponGravyGun::GetLastTouchedObject(Collider& collider) {
    const auto [entry, isNew] = LastTouchedObjects.try_emplace(Ref<Collider>(collider));
    if (isNew) entry->second = collider.GetComponentInParent<InteractableGravyObject>(true);
    return entry->second.Get();
}

bool WeaponGravyGun::MayTake(Collider& collider) {
    if (ModeRules::Current().KeepsThingsApart()) {  // houses and buses are for all
        const InteractableGravyObject* object = GetLastTouchedObject(collider);
        if (!object || object->IsMine() || object->holded) return object && object->IsMine();
        const CarEnterTrigger* zone = object->GetComponentInChildren<CarEnterTrigger>(true);
        return (object->buildingComponent && object->buildingComponent->buildingInstalled) ||
               (zone && zone->isPublicTransport);
    }
    const auto [entry, isNew] = TouchedItems.try_emplace(Ref<Collider>(collider));
    if (isNew) entry->second = collider.GetComponentInParent<NetGGItemCore>(true);
    const NetGGItemCore* item = entry->second.Get();
    if (!item) return true;
    const bool tank = item->VehicleCore && item->VehicleCore->Type() == IVehicle::VehicleType::Tank;
    return !tank && !item->GetComponent<GGItem_Actor>() && !item->GetComponent<GGItem_NewConstruction>();
}

Task<> WeaponGravyGun::Grab(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers) {
    const Ref<WeaponGravyGun> self(this);
    co_await CastSphere(camera, crosshair, layers);
    if (!self) co_return;
    if (isPushGun && SelectedItem && SelectedItem->GetComponent<GGItem_Construction>())
        for (Body* body : SelectedItem->GetComponentsInChildren<Body>()) body->SetUsesGravity(false);
    if (interactableGravyObject) interactableGravyObject->fixKinematic = false;
}

}  // namespace game::TarnwickOnline
