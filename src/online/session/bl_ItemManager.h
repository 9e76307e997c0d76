#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/bl_NetworkItem.h"

namespace game::TarnwickOnline {

// Knows the items of the room by their names, shows and hides them on all devices, and tells newcomers of them.
class bl_ItemManager : public Singleton<bl_ItemManager>, public RealtimeListener {
public:
    std::vector<Ref<GameObject>> networkItemsPrefabs;  // templates that players can spawn
    float respawnItemsAfter = 12;                      // seconds

    void PoolItem(const std::string& itemName, bl_NetworkItem& item);
    // Shows a hidden item again on all devices. That is done by the device that is host then. Without a delay it takes
    // respawnItemsAfter.
    void RespawnAfter(bl_NetworkItem& item, float delay = 0);

    void OnPlayerEntered(Player& newcomer) override;
    void OnPlayerLeft(Player& leaver) override;
    void Wake() override;
    void Update() override;

private:
    void OnInstance(const RoomEvent& event);
    void OnChange(const RoomEvent& event);

    static constexpr int mostOfPlayer = 50;

    std::map<std::string, Ref<bl_NetworkItem>> pool;
    std::map<std::string, double> respawns;  // game time at which hidden items come back, by their names
};

}  // namespace game::TarnwickOnline
