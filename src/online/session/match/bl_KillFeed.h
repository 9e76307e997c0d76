#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/net/RealtimeRecords.h"

namespace engine {
class Player;
}

namespace game::TarnwickOnline {

// Tells all devices of the room who has killed whom and what else happens. Everybody speaks only of what he himself
// has done.
class bl_KillFeed : public Singleton<bl_KillFeed> {
public:
    // The own player has killed this one. With a gun, or otherwise as the text says.
    void SendKillMessageEvent(const Player& killed, int gunID, const std::string& method, bool headShot);
    // His name, and what he has done.
    void SendTeamHighlightMessage(const std::string& message);
    // Only on this device.
    void SendMessageEvent(const std::string& message);

    void Wake() override;

private:
    void OnMessageReceive(const RoomEvent& event);
};

}  // namespace game::TarnwickOnline
