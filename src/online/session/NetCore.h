#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/GameStatus.h"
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

// The core of the online session: connects to the room server, enters rooms and returns to the main menu. It lives from
// the first scene to the end of the run.
class NetCore : public FirstSingleton<NetCore>, public RealtimeListener, public GameStatus {
public:
    using GameStatusType = game::GameStatusType;
    enum class ConnectionStatus { Ok, Failed };
    using RoomsListener = std::function<void(const std::vector<ServerRoomInfo>&)>;

    static void Log(const std::string& message);
    static void ChangeGameType(GameStatusType type);
    static inline Static<Event<GameStatusType>> OnGameTypeChange;

    // --- The service ---
    // Calls `onConnectionStarted` once the lobby can be asked for rooms, and `onRoomsListUpdated` whenever the list of
    // rooms has changed. Without a configured room server it looks for one in the local network, and starts one if
    // there is none.
    void Connect(std::function<void()> onConnectionStarted, RoomsListener onRoomsListUpdated);
    RoomsListener _onRoomsListUpdated;
    static bool IsConnectedToMasterServer();
    void JoinLobby();
    void RequestDisconnect();
    static bool IsLookingForServer() { return Instance() && Instance()->search.IsRunning(); }
    // Whether the server was found in the local network. Then there may be a second one, with other players on it.
    bool UsesLocalServer() const { return usesLocalServer; }
    // Works only outside a room. If the region is out of reach, the player is told and returns to the one before.
    void SwitchRegion(const std::string& realtimeCode) { Move(realtimeCode, Realtime().settings.server); }
    // Switches to a region of another server.
    void Move(const std::string& realtimeCode, std::string server);
    bool SwitchingRegion = false;  // the connection is closed on purpose now: no error is shown

    // --- Last error, which the main menu shows ---
    ConnectionStatus LastConnectionStatus = ConnectionStatus::Ok;
    std::string LastConnectionError;  // as the player reads it

    // --- Rooms ---
    std::map<std::string, ServerRoomInfo> RoomCache;  // listed rooms by their names
    // The room that the player has created, chosen or entered. All rules go by its mode.
    static ServerRoomInfo& LastSelectedRoom() { return *lastSelectedRoom; }
    static AnalticsManager::MultGameStartWay& LastSelectedRoomWay() { return *lastSelectedRoomWay; }
    // The password goes with the request; nobody can read it afterwards. If the room cannot be entered, the player is
    // told and `onJoined` is never called.
    void CreateRoom(ServerRoomInfo room, std::function<void()> onJoined);
    void JoinRoom(const std::string& name, std::function<void()> onJoined, const std::string& password = {});
    // Enters the room of this name, or creates it if there is none.
    void JoinOrCreateRoom(const ServerRoomInfo& room, std::function<void()> onJoined);
    // For callers that have asked Realtime() for a room themselves and do not want it any more: the player leaves it as
    // soon as he is in.
    void LeaveNextRoom();
    // Error text for the player, from the code of the RealtimeError and the server's reason.
    static std::string TextOf(int roomFailure, std::string_view reason);
    // Properties of a new room. They tell the rules of matches that it is one endless match, everybody for himself.
    static ValueTable PropertiesOf(const ServerRoomInfo& room);
    // Sets mode and number of players of the current room as its map wants them. Soccer and role-play rooms have theirs
    // no matter who created them.
    void ApplyCurrentRoomPlayerLimit();
    static bool IsMultiplayerLobbyRoom(const RoomInfo& listed);  // a private one, where players meet before a match
    // Leaves the room, if there is one, and opens the main menu, which shows `why`. It is empty when the player wanted
    // to leave.
    void ExitOnlineSessionToMainMenu(const std::string& why = {});

    // Things that the player has spawned in this session, by kind.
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
    Wish wish = Wish::None;  // request to the server that is not answered yet
    bool _disconnectRequested = false, _exitToMainMenuRequested = false;
    std::string whySentHome;
    bool usesLocalServer = false;
    RoutineHandle search;
    bool listIsNew = false;  // the next list of rooms is complete, not only the changes
    bool userIdInUse = false;
    int userIdsTried = 0;
    // Region and server to which the game returns if the new region is out of reach. The region is empty once that was
    // tried.
    std::string regionBefore, serverBefore;

    // The player is back in the menu already, but counts as online until he has joined the lobby.
    static inline Static<bool> _offlineTransitionPendingAfterExitToMainMenu{false};
    static inline Static<ServerRoomInfo> lastSelectedRoom;
    static inline Static<AnalticsManager::MultGameStartWay> lastSelectedRoomWay{};
};

}  // namespace game::TarnwickOnline
