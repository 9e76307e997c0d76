#include "online/session/match/bl_KillFeed.h"

#include <algorithm>

#include "engine/net/RealtimeClient.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_RealtimeNetwork.h"
#include "online/session/hud/bl_KillFeedUI.h"

namespace game::TarnwickOnline {

using Type = KillFeed::KillFeedMessageType;

void bl_KillFeed::Wake() {
    Realtime().Receive(PropertiesKeys::KillFeedEvent, Caller::Anybody, *this, &bl_KillFeed::OnMessageReceive);
}

SpriteRef bl_KillFeed::GetCustomIcon(std::string_view key) const {
    if (customIcons.empty()) return nullptr;
    const auto found = std::ranges::find(customIcons, key, &CustomIcon::Name);
    return (found == customIcons.end() ? customIcons.front() : *found).Icon;
}

void bl_KillFeed::SendKillMessageEvent(const Player& killed, int gunID, const std::string& method, bool headShot) {
    bl_RealtimeNetwork::SendDataOverNetwork(PropertiesKeys::KillFeedEvent, {{"type", Type::WeaponKillEvent},
                                                                            {"killed", killed},
                                                                            {"gunid", gunID},
                                                                            {"message", method},
                                                                            {"headshot", headShot}});
}

void bl_KillFeed::SendTeamHighlightMessage(const std::string& message) {
    bl_RealtimeNetwork::SendDataOverNetwork(PropertiesKeys::KillFeedEvent,
                                            {{"type", Type::TeamHighlightMessage}, {"message", message}});
}

static void Show(const KillFeed& line) {
    if (const auto list = bl_KillFeedUI::Instance()) list->SetKillFeed(line);
}

void bl_KillFeed::SendMessageEvent(const std::string& message) {
    KillFeed line;
    line.messageType = Type::Message;
    line.Message = message;
    Show(line);
}

void bl_KillFeed::OnMessageReceive(const RoomEvent& event) {
    constexpr size_t longest = 60;  // bytes
    const Room* room = Realtime().CurrentRoom();
    const Player* sender = room ? room->Find(event.sender) : nullptr;
    const auto data = event.data.To<ValueTable>();
    if (!sender || !data) return;
    KillFeed line;
    line.messageType = data->Get("type", Type::Message);
    line.Killer = sender->Nickname();
    line.KillerNumber = sender->Number();
    line.KillerTeam = bl_Extensions::GetPlayerTeam(*sender);
    line.Message = data->Get<std::string>("message");
    if (line.Message.size() > longest) return;
    if (line.messageType == Type::WeaponKillEvent) {
        const Player* killed = data->Get<Player*>("killed");
        if (!killed || killed == sender) return;
        line.Killed = killed->Nickname();
        line.KilledNumber = killed->Number();
        line.HeadShot = data->Get<bool>("headshot");
        line.GunID = data->Get("gunid", -1);
    } else if (line.messageType != Type::TeamHighlightMessage) {
        return;
    }
    constexpr size_t most = 6;  // lines; the screen has space for no more
    if (lines.size() == most) lines.pop_front();
    lines.push_back(std::move(line));
}

// Shows one line a frame: measuring its texts takes long, and a changed game may send thousands of kills.
void bl_KillFeed::Update() {
    if (lines.empty()) return;
    Show(lines.front());
    lines.pop_front();
}

}  // namespace game::TarnwickOnline
