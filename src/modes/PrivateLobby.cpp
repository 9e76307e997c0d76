#include "core/GameStatus.h"
#include "engine/net/RealtimeClient.h"
#include "engine/net/Room.h"
#include "modes/RoomModeRules.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbyRealtimeUtility.h"
#include "online/lobby/ServerRoomInfo.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"

namespace game {

namespace {

// True for a lobby, and for a match that was started from one.
bool IsLobby(const ValueTable& properties) {
    using Keys = TarnwickOnline::MultiplayerLobbyConstants;
    using Reader = TarnwickOnline::MultiplayerLobbyRealtimeUtility;
    return properties.Get<std::string>(Keys::RoomKindRoomPropertyKey) == Keys::LobbyRoomKindValue ||
           Reader::TryConvertToBool(properties.Get<Value>(Keys::GameStartedRoomPropertyKey)).value_or(false);
}

// True for a private free-build room that the players have reached from a lobby.
bool IsHiddenRoom(const TarnwickOnline::ServerRoomInfo& selected) {
    const Room* room = Realtime().CurrentRoom();
    return room && selected.IsPrivate && selected.Mode == GameMode::KelvaryMod && !room->IsVisible() &&
           (selected.Name.empty() || selected.Name == room->Name());
}

// Friends who met through an invitation have fewer tabs in every mode, until the local player takes a role.
class PrivateLobby : public ModeRules {
public:
    bool IsPlayed() const override {
        if (!GameStatus::IsOnline() || NetPlayer::OwnRole()) return false;
        const Room* room = Realtime().CurrentRoom();
        const TarnwickOnline::ServerRoomInfo& selected = TarnwickOnline::NetCore::LastSelectedRoom();
        return (room && IsLobby(room->Properties())) || (selected.RoomInfo && IsLobby(selected.RoomInfo->properties)) ||
               IsHiddenRoom(selected);
    }
    std::optional<std::set<ChapterType>> ChosenTabs() const override {
        using enum ChapterType;
        return std::set{Vorlims, Enemies, Allies, Vehicles, Buildings, Syringes, Modes};
    }
};

const ModeRules::Registration<PrivateLobby> privateLobby;

}  // namespace

}  // namespace game
