#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "core/Singleton.h"
#include "engine/net/RealtimeRecords.h"
#include "engine/render/Texture.h"
#include "online/session/hud/KillFeed.h"

namespace engine {
class Player;
}

namespace game::TarnwickOnline {

// Tells all devices of the room who has killed whom and what else happens. Each device reports only what its own player
// has done.
class bl_KillFeed : public Singleton<bl_KillFeed> {
public:
    // Icon for kills without a gun, by the name of the cause. The first one stands for all causes that have none.
    struct CustomIcon {
        std::string Name;
        SpriteRef Icon;
    };
    std::vector<CustomIcon> customIcons;

    void AddCustomIcon(std::string key, SpriteRef icon) { customIcons.push_back({std::move(key), std::move(icon)}); }
    SpriteRef GetCustomIcon(std::string_view key) const;

    // This device's player has killed `killed`: with the gun `gunID`, or if that is below 0, as `method` says.
    void SendKillMessageEvent(const Player& killed, int gunID, const std::string& method, bool headShot);
    // Shows the name of this device's player, and what he has done.
    void SendTeamHighlightMessage(const std::string& message);
    // Shows a message only on this device.
    void SendMessageEvent(const std::string& message);

    void Wake() override;
    void Update() override;

private:
    void OnMessageReceive(const RoomEvent& event);

    std::deque<KillFeed> lines;  // kills that the room has reported and that are still to be shown
};

}  // namespace game::TarnwickOnline
