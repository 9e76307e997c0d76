#include "online/session/bl_ItemManager.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "online/session/Allowance.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_RealtimeNetwork.h"

namespace game::TarnwickOnline {

namespace {

enum Change { Destroyed = -1, Off = 0, On = 1 };

ValueTable Say(const bl_NetworkItem& item, Change change) { return {{"name", item.ItemName}, {"active", int(change)}}; }

std::string WithoutClone(std::string name) {
    if (const size_t at = name.find("(Clone)"); at != std::string::npos) name.erase(at);
    while (name.ends_with(' ')) name.pop_back();
    return name;
}

}  // namespace

// --- The items ---

bool bl_NetworkItem::MayChange(int player) const {
    const Room* room = Realtime().CurrentRoom();
    switch (itemAuthority) {
        case ItemAuthority::All: return true;
        case ItemAuthority::CreatorOnly: return player == OwnerActorID;
        case ItemAuthority::MasterClientOnly: return room && room->Host().Number() == player;
    }
    return false;
}

void bl_NetworkItem::Start() {
    if (ItemName.empty()) {
        const std::string name = WithoutClone(gameObject.name);
        ItemName = isInitializated ? name : name + " [" + std::to_string(Random().Range(1000000, 9999999)) + "]";
    }
    if (!isInitializated) Announce();
    if (const auto items = bl_ItemManager::Instance()) items->PoolItem(ItemName, *this);
}

void bl_NetworkItem::Announce() {
    isInitializated = true;
    OwnerActorID = Realtime().Me().Number();
    bl_RealtimeNetwork::SendDataOverNetwork(PropertiesKeys::NetworkItemInstance,
                                            {{"prefab", WithoutClone(gameObject.name)},
                                             {"name", ItemName},
                                             {"actorID", OwnerActorID},
                                             {"position", transform.Position()},
                                             {"rotation", transform.Rotation()}});
    gameObject.name = ItemName;
}

void bl_NetworkItem::OnNetworkInstance(const std::string& name, int creator) {
    isSceneItem = false;
    isInitializated = true;
    ItemName = gameObject.name = name;
    OwnerActorID = creator;
}

void bl_NetworkItem::DestroySync() {
    if (MayChange(Realtime().Me().Number()))
        bl_RealtimeNetwork::SendDataOverNetwork(PropertiesKeys::NetworkItemChange, Say(*this, Destroyed));
}

void bl_NetworkItem::SetActiveSync(bool active) {
    if (MayChange(Realtime().Me().Number()))
        bl_RealtimeNetwork::SendDataOverNetwork(PropertiesKeys::NetworkItemChange, Say(*this, active ? On : Off));
}

// --- Their manager ---

void bl_ItemManager::Wake() {
    Realtime().Receive(PropertiesKeys::NetworkItemInstance, Caller::Anybody, *this, &bl_ItemManager::OnInstance);
    Realtime().Receive(PropertiesKeys::NetworkItemChange, Caller::Anybody, *this, &bl_ItemManager::OnChange);
}

void bl_ItemManager::PoolItem(const std::string& itemName, bl_NetworkItem& item) { pool[itemName] = item; }

void bl_ItemManager::RespawnAfter(bl_NetworkItem& item, float delay) {
    respawns[item.ItemName] = Time().Now() + (delay > 0 ? delay : respawnItemsAfter);
}

void bl_ItemManager::Update() {
    if (!Realtime().IsHost()) return;
    std::erase_if(respawns, [this](const auto& due) {
        if (Time().Now() < due.second) return false;
        if (const auto& item = pool[due.first])
            bl_RealtimeNetwork::SendDataOverNetwork(PropertiesKeys::NetworkItemChange, Say(*item, On));
        return true;
    });
}

// Makes the items of other players. Those of this device's player stand here already.
void bl_ItemManager::OnInstance(const RoomEvent& event) {
    const auto data = event.data.To<ValueTable>();
    if (!data || event.sender == Realtime().Me().Number()) return;
    const auto prefab = data->Get<std::string>("prefab"), name = data->Get<std::string>("name").substr(0, 60);
    const auto original = std::ranges::find_if(
        networkItemsPrefabs, [&](const Ref<GameObject>& each) { return each && each->name == prefab; });
    if (original == networkItemsPrefabs.end())
        return Log::Warning("The network prefab " + prefab.substr(0, 60) +
                            " is not listed in the bl_ItemManager of this scene.");
    const auto ofSender = std::ranges::count_if(
        pool, [&](const auto& each) { return each.second && each.second->OwnerActorID == event.sender; });
    // Counts items that were removed at once, too: they stand in the way of the next ones until the frame ends.
    static Static<Allowance> throws{10.0, double(mostOfPlayer)};
    if (name.empty() || ofSender >= mostOfPlayer || !throws->Take(event.sender) || pool[name]) return;
    const Pose pose{data->Get<Vector3>("position"), data->Get<Quaternion>("rotation").Normalized()};
    engine::Instantiate(**original, nullptr, &pose, [&](GameObject& made) {
        if (auto* item = made.GetComponent<bl_NetworkItem>()) item->OnNetworkInstance(name, event.sender);
    });
}

// The host may change any item, as it brings back those that were taken.
void bl_ItemManager::OnChange(const RoomEvent& event) {
    const auto data = event.data.To<ValueTable>();
    if (!data) return;
    const auto found = pool.find(data->Get<std::string>("name"));
    if (found == pool.end() || !found->second)
        return Log::Info(
            "The network item couldn't be found, maybe was instanced before this player enter in the room.");
    bl_NetworkItem& item = *found->second;
    const int change = data->Get<int>("active", 2);
    const Room* room = Realtime().CurrentRoom();
    const bool fromHost = room && room->Host().Number() == event.sender;
    if (!item.MayChange(event.sender) && !fromHost) return;
    if (change == Destroyed && !item.isSceneItem) {
        Destroy(item.gameObject);
        pool.erase(found);
    } else if (change == On || change == Off) {
        item.gameObject.SetActive(change == On);
        if (change == On)
            respawns.erase(item.ItemName);
        else if (item.isSceneItem && !respawns.contains(item.ItemName))
            RespawnAfter(item);
    }
}

void bl_ItemManager::OnPlayerEntered(Player& newcomer) {
    if (!Realtime().IsHost()) return;
    for (const auto& [name, item] : pool)
        if (item && !item->gameObject.ActiveSelf())
            bl_RealtimeNetwork::SendDataOverNetworkToPlayer(PropertiesKeys::NetworkItemChange, Say(*item, Off),
                                                            newcomer);
}

void bl_ItemManager::OnPlayerLeft(Player& leaver) {
    std::erase_if(pool, [&](const auto& each) {
        if (!each.second || each.second->isSceneItem || each.second->OwnerActorID != leaver.Number())
            return !each.second;
        Destroy(each.second->gameObject);
        return true;
    });
}

}  // namespace game::TarnwickOnline
