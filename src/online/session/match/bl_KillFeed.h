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

// Tells all devices of the room who has killed whom and what else happens. Everybody speaks only of what he himself
// has done.
class bl_KillFeed : public Singleton<bl_KillFeed> {
public:
    // What kills without a gun, by the names of its causes; the first stands for all others.
    struct CustomIcon {
        std::string Name;
        SpriteRef Icon;
    };
    std::vector<CustomIcon> customIcons;

    void AddCustomIcon(std::string key, SpriteRef icon) { customIcons.push_back({std::move(key), std::move(icon)}); }
    SpriteRef GetCustomIcon(std::string_view key) const;

    // The own player has killed this one. With a gun, or otherwise as the text says.
    void SendKillMessageEvent(const Player& killed, int gunID, const std::string& method, bool headShot);
    // His name, and what he has done.
    void SendTeamHighlightMessage(const std::string& message);
    // Only on this device.
    void SendMessageEvent(const std::string& message);

    void Wake() override;
    void Update() override;

private:
    void OnMessageReceive(const RoomEvent& event);

    std::deque<KillFeed> lines;  // from the room, to be shown
};

}  // namespace game::TarnwickOnline
