#include "online/session/NetLimits.h"

#include <algorithm>
#include <initializer_list>

#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Format.h"
#include "core/GameStatus.h"
#include "online/lobby/GameMode.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/chat/Chat.h"
#include "vehicles/IVehicle.h"
#include "world/BuildingComponent.h"

namespace game::TarnwickOnline {

// Things that were removed no longer count, and a new building part counts once it stands.
static bool Counts(const Ref<InteractableGravyObject>& thing) {
    const BuildingComponent* part = thing ? thing->buildingComponent.Get() : nullptr;
    return thing && (!part || part->buildingInstalled || part->WasTakenOut());
}

static int Count(std::vector<Ref<InteractableGravyObject>> NetCore::*list) {
    const NetCore* session = NetCore::Instance();
    return session ? int(std::ranges::count_if(session->*list, Counts)) : 0;
}

// The limit in the first line of the player's role that names one of these tabs; 1 without such a line.
static int LimitOfRole(std::initializer_list<ChapterType> tabs) {
    const NetPlayer* player = NetPlayer::Instance();
    if (!player || !player->Role) return 1;
    for (const auto& [named, limit] : player->Role->spawnLimites)
        if (std::ranges::find_first_of(named, tabs) != named.end()) return limit;
    return 1;
}

bool NetLimits::HasUnlimitedSpawnLimits() { return GameStatus::IsOnline(); }
int NetLimits::MAX_PROPS_COUNT() { return NetCore::LastSelectedRoom().Mode == GameMode::BuildBattle ? 100 : 30; }
int NetLimits::MAX_VEHICLES_COUNT() {
    return NetCore::LastSelectedRoom().Mode == GameMode::RolePlay ? LimitOfRole({ChapterType::Vehicles}) : 5;
}
int NetLimits::MAX_ACTORS_COUNT() {
    using enum ChapterType;
    return NetCore::LastSelectedRoom().Mode == GameMode::RolePlay ? LimitOfRole({Vorlims, Enemies, Allies}) : 10;
}

int NetLimits::CurrentPropsCount() { return Count(&NetCore::SpawnedProps); }
int NetLimits::CurrentVehiclesCount() { return Count(&NetCore::SpawnedVehicles); }
int NetLimits::CurrentActorsCount() { return Count(&NetCore::SpawnedActors); }

bool NetLimits::PropsReachLimit() { return !HasUnlimitedSpawnLimits() && CurrentPropsCount() >= MAX_PROPS_COUNT(); }
bool NetLimits::VehiclesReachLimit() {
    return !HasUnlimitedSpawnLimits() && CurrentVehiclesCount() >= MAX_VEHICLES_COUNT();
}
bool NetLimits::ActorsReachLimit() { return !HasUnlimitedSpawnLimits() && CurrentActorsCount() >= MAX_ACTORS_COUNT(); }

bool NetLimits::CheckReachLimits() {
    const GameObjectManager* registry = GameObjectManager::Instance();
    const ChapterType tab = registry ? registry->CurrentCategory() : ChapterType::None;
    using enum ChapterType;
    const bool vehicle = tab == Vehicles, bot = tab == Enemies || tab == Vorlims || tab == Allies;
    if (!(vehicle ? VehiclesReachLimit() : bot ? ActorsReachLimit() : PropsReachLimit())) return false;
    const auto chat = Chat::Instance();
    if (!chat) return true;
    const char* kind = vehicle ? "Vehicles" : bot ? "Bots" : "Props";
    chat->SendLocalChatMessage("Server", Format("You have reached your \"{0}\" limit!", kind),
                               Chat::MessageType::Error);
    chat->ShowQuickChatTemp();
    return true;
}

void NetLimits::AddSpawnObjectToLimits(const GameObject& placed) {
    auto* thing = placed.GetComponentInChildren<InteractableGravyObject>(true);
    NetCore* session = NetCore::Instance();
    if (!thing || !session) return;
    auto& list = thing->GetComponent<IVehicle>() ? session->SpawnedVehicles
                 : thing->combatActor            ? session->SpawnedActors
                                                 : session->SpawnedProps;
    std::erase_if(list, [](const auto& each) { return !each; });
    list.emplace_back(thing);
    CheckReachLimits();
}

}  // namespace game::TarnwickOnline
