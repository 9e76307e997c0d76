#include "online/session/RoomDoor.h"

#include "core/Saves.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/base/UniqueRandom.h"
#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "engine/platform/Platform.h"
#include "online/lobby/Configuration.h"
#include "online/lobby/MultiplayerRoomPlayerLimits.h"
#include "online/session/NetCore.h"
#include "room_server/LocalServer.h"

namespace game::TarnwickOnline {

void RoomDoor::Open(const ServerRoomInfo& wanted) {
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    RealtimeSettings& settings = Realtime().settings;
    if (settings.server.empty()) settings.server = room_server::UseLocalServer({});
    settings.version = "KELVARY_PROD_" + Platform().device.applicationVersion;
    settings.userId = "User_" + std::to_string(UniqueRandom().Range(0, 999999));
    Realtime().Me().SetNickname(PellionCOnline::Saves::Saves::Current().Nickname);
    GameObject::Create("Room Door").AddComponent<RoomDoor>().room = wanted;
    Realtime().Connect();
}

void RoomDoor::OnConnectedToMaster() { Realtime().JoinRoom(room.Name); }

void RoomDoor::OnJoinRoomFailed(int code, const std::string& text) {
    if (code != RealtimeError::RoomNotFound) return Log::Error("The room cannot be entered: " + text);
    const GameMode mode = MultiplayerRoomPlayerLimits::NormalizeMode(room.Mode, room.MapName);
    Realtime().CreateRoom({.name = room.Name,
                           .capacity = MultiplayerRoomPlayerLimits::GetMaxUsersCount(mode, room.MapName, 20),
                           .properties = {{"MapName", room.MapName}, {"GameMode", std::string(NameOf(mode))}}});
}

// Somebody else was quicker.
void RoomDoor::OnCreateRoomFailed(int code, const std::string& text) {
    if (code != RealtimeError::RoomExists) return Log::Error("The room cannot be made: " + text);
    Realtime().JoinRoom(room.Name);
}

// What is played there counts more than what was wished for.
void RoomDoor::OnJoinedRoom() {
    const Room& joined = *Realtime().CurrentRoom();
    room.MapName = joined.Get("MapName", room.MapName);
    room.Mode = EnumFromName<GameMode>(joined.Get<std::string>("GameMode")).value_or(room.Mode);
    NetCore::LastSelectedRoom() = room;
    Realtime().LoadScene(Configuration::Data().GetMapInfo(room.MapName).Id);
    Realtime().LoadScene("MainGameplay_Online", SceneMode::Added);
}

void RoomDoor::OnDisconnected(DisconnectCause) { Log::Error("The room server cannot be reached."); }

}  // namespace game::TarnwickOnline
