#include "modes/roleplay/houses/PropertyPlot.h"

#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/houses/Property.h"
#include "modes/roleplay/houses/PropertyManager.h"

namespace game {

Routine PropertyPlot::Register() {
    co_await Until([] { return PropertyManager::Instance() != nullptr; });
    PropertyManager::Instance()->propertyPlots.emplace_back(this);
}

void PropertyPlot::OnPlayerEntered() {
    PropertyManager* houses = PropertyManager::Instance();
    if (houses && !spawnedHouse) houses->OpenPropertySelectScreen(*this);
}

void PropertyPlot::OnPlayerLeft() {
    PropertyManager* houses = PropertyManager::Instance();
    if (houses && !spawnedHouse) houses->ClosePropertySelectScreen();
}

bool PropertyPlot::IsHouseRising() const {
    const auto* house = spawnedHouse ? spawnedHouse->GetComponent<Property>() : nullptr;
    return house && house->boxCollider;
}

bool PropertyPlot::IsTakenFrom(int player) const {
    const Room* room = Realtime().CurrentRoom();
    return owner && owner != player && room && room->Find(owner);
}

void PropertyPlot::OnPropetyOccupied(GameObject& house) {
    if (spawnedHouse) Destroy(spawnedHouse);
    spawnedHouse = house;
    buyPoint->gameObject.SetActive(false);
    if (zone) Destroy(zone);
}

}  // namespace game
