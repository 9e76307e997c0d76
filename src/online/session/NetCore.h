#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/net/RealtimeListener.h"
#include "online/lobby/ServerRoomInfo.h"

namespace game {
class InteractableGravyObject;
}

namespace game::TarnwickOnline {

// The core of the online session: it leads to the service, into rooms, and home again. It lives from the first scene to
// the end of the run.
class NetCore : public FirstSingleton<NetCore>, public RealtimeListener {
public:
    enum class GameStatusType { Offline = 0, Online = 1 };
    enum class ConnectionStatus { Ok, Failed };
    using RoomsListener = std::function<void(const std::vector<ServerRoomInfo>&)>;

    // What is being played now.
    static GameStatusType GameType() { return *gameType; }
    static bool IsOnline() { return GameType() == GameStatusType::Online; }
    static void ChangeGameType(GameStatusType type);
    static inline Static<Event<GameStatusType>> OnGameTypeChange;

    // --- The service ---
    // Calls the first one once the lobby can be asked, and the second whenever the list of rooms has changed.
    void Connect(std::function<void()> onConnectionStarted, RoomsListener onRoomsListUpdated);
    static bool IsConnectedToMasterServer();
    void JoinLobby();
    void RequestDisconnect();
    bool SwitchingRegion = false;                                  // then a lost connection is no mishap
    ConnectionStatus LastConnectionStatus = ConnectionStatus::Ok;  // the main menu tells the player

    // --- Rooms ---
    std::map<std::string, ServerRoomInfo> RoomCache;  // those that are listed, by their names
    // The room that the player made, chose or is in. Its mode is what all rules go by.
    static ServerRoomInfo& LastSelectedRoom() { return *lastSelectedRoom; }
    // The password goes with the request; nobody can read it afterwards. When the room cannot be entered, the player is
    // told and `onJoined` is forgotten.
    void CreateRoom(ServerRoomInfo room, std::function<void()> onJoined);
    void JoinRoom(const std::string& name, std::function<void()> onJoined, const std::string& password = {});
    static bool IsMultiplayerLobbyRoom(const RoomInfo& listed);  // a private one, where players meet before a match
    // Leaves the room, if there is one, and opens the main menu.
    void ExitOnlineSessionToMainMenu();

    // What the player has spawned in this session, by kind.
    std::vector<Ref<InteractableGravyObject>> SpawnedProps, SpawnedActors, SpawnedVehicles;
    void ResetSpawnedItems();

    void AwakeSingleton() override;

private:
    static inline Static<GameStatusType> gameType{GameStatusType::Offline};
    static inline Static<ServerRoomInfo> lastSelectedRoom;
};

}  // namespace game::TarnwickOnline
