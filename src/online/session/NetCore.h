#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/GameStatusType.h"
#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/ServerRoomInfo.h"
#include "services/AnalticsManager.h"

namespace game {
class InteractableGravyObject;
}

namespace game::TarnwickOnline {

// The core of the online session: it leads to the service, into rooms, and home again. It lives from the first scene to
// the end of the run.
class NetCore : public FirstSingleton<NetCore>, public RealtimeListener {
public:
    using GameStatusType = game::GameStatusType;
    enum class ConnectionStatus { Ok, Failed };
    using RoomsListener = std::function<void(const std::vector<ServerRoomInfo>&)>;

    // What is being played now.
    static GameStatusType GameType() { return *gameType; }
    static bool IsOnline() { return GameType() == GameStatusType::Online; }
    static void Log(const std::string& message);
    static void ChangeGameType(GameStatusType type);
    static inline Static<Event<GameStatusType>> OnGameTypeChange;

    // --- The service ---
    // Calls the first one once the lobby can be asked, and the second whenever the list of rooms has changed. Without a
    // configured room server it looks for one in the local network, and starts one if there is none.
    void Connect(std::function<void()> onConnectionStarted, RoomsListener onRoomsListUpdated);
    RoomsListener _onRoomsListUpdated;
    static bool IsConnectedToMasterServer();
    void JoinLobby();
    void RequestDisconnect();
    static bool IsLookingForServer() { return Instance() && Instance()->search.IsRunning(); }
    // Whether the server was found in the local network. Then there may be a second one, with other players on it.
    bool UsesLocalServer() const { return usesLocalServer; }
    // Outside a room. When the region is out of reach the player is told, and is back in the one before.
    void SwitchRegion(const std::string& realtimeCode) { Move(realtimeCode, Realtime().settings.server); }
    // The same to a region of another server.
    void Move(const std::string& realtimeCode, std::string server);
    bool SwitchingRegion = false;  // the connection is closed on purpose now: no error is shown

    // --- What went wrong: the main menu tells the player ---
    ConnectionStatus LastConnectionStatus = ConnectionStatus::Ok;
    std::string LastConnectionError;  // in his words

    // --- Rooms ---
    std::map<std::string, ServerRoomInfo> RoomCache;  // those that are listed, by their names
    // The room that the player made, chose or is in. Its mode is what all rules go by.
    static ServerRoomInfo& LastSelectedRoom() { return *lastSelectedRoom; }
    static AnalticsManager::MultGameStartWay& LastSelectedRoomWay() { return *lastSelectedRoomWay; }
    // The password goes with the request; nobody can read it afterwards. When the room cannot be entered, the player is
    // told and `onJoined` is forgotten.
    void CreateRoom(ServerRoomInfo room, std::function<void()> onJoined);
    void JoinRoom(const std::string& name, std::function<void()> onJoined, const std::string& password = {});
    // Into the room of this name, or into a new one if there is none.
    void JoinOrCreateRoom(const ServerRoomInfo& room, std::function<void()> onJoined);
    // For those who ask the service themselves: a room was asked for and is not wanted any more. He leaves it as soon
    // as he is in.
    void LeaveNextRoom();
    // For players, by the code of the RealtimeError and what the server says of it.
    static std::string TextOf(int roomFailure, std::string_view reason);
    // What the rules of matches need to know of a room: one endless match, everybody for himself.
    static ValueTable PropertiesOf(const ServerRoomInfo& room);
    // Soccer and role-play rooms have their mode and number of players whoever made them.
    void ApplyCurrentRoomPlayerLimit();
    static bool IsMultiplayerLobbyRoom(const RoomInfo& listed);  // a private one, where players meet before a match
    // Leaves the room, if there is one, and opens the main menu. There he reads why, unless he wanted it himself.
    void ExitOnlineSessionToMainMenu(const std::string& why = {});

    // What the player has spawned in this session, by kind.
    std::vector<Ref<InteractableGravyObject>> SpawnedProps, SpawnedActors, SpawnedVehicles;
    void ResetSpawnedItems();

    void AwakeSingleton() override;
    void OnConnectedToMaster() override;
    void OnDisconnected(DisconnectCause cause) override;
    void OnJoinedLobby() override;
    void OnLeftLobby() override;
    void OnRoomList(const std::vector<RoomInfo>& entries) override;
    void OnCreatedRoom() override;
    void OnCreateRoomFailed(int code, const std::string& text) override;
    void OnJoinedRoom() override;
    void OnJoinRoomFailed(int code, const std::string& text) override;
    void OnLeftRoom() override;
    void OnRefused(int code, const std::string& text) override;

private:
    enum class Wish { None, Join, Create, JoinOrCreate };

    void OpenConnection();
    Routine FindLocalServer();
    void Dial();
    static void TakeUserId();
    void AskToCreate();
    void AskToJoin();
    void RoomFailed(int code, const std::string& reason);
    void BeginDisconnectSequence();
    void CompleteDisconnectSequence();
    void CompleteExitToMainMenu();
    void ForgetWishes();
    void GoOnSwitchingRegion(DisconnectCause cause);
    void Tell(std::string problem);
    static void OpenMainMenu();

    std::function<void()> _onConnectionStarted, _onJoinedRoom;
    Wish wish = Wish::None;  // what was asked of the service and is not answered yet
    bool _disconnectRequested = false, _exitToMainMenuRequested = false;
    std::string whySentHome;
    bool usesLocalServer = false;
    RoutineHandle search;
    bool listIsNew = false;  // all rooms follow, not only what has changed
    bool userIdInUse = false;
    int userIdsTried = 0;
    std::string regionBefore, serverBefore;  // while the region is switched, until that has failed

    // He is in the menu already; until the lobby stands he counts as online.
    static inline Static<bool> _offlineTransitionPendingAfterExitToMainMenu{false};
    static inline Static<GameStatusType> gameType{GameStatusType::Offline};
    static inline Static<ServerRoomInfo> lastSelectedRoom;
    static inline Static<AnalticsManager::MultGameStartWay> lastSelectedRoomWay{};
};

}  // namespace game::TarnwickOnline
