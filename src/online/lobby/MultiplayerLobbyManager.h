#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/net/RealtimeListener.h"
#include "engine/ui/Text.h"
#include "online/lobby/MultiplayerLobbyConfig.h"
#include "online/lobby/MultiplayerLobbyJoinCodeInputState.h"
#include "online/lobby/MultiplayerLobbyPublicRooms.h"
#include "online/lobby/MultiplayerLobbySlotService.h"
#include "online/lobby/MultiplayerLobbyWindowStateController.h"

namespace game::TarnwickOnline {

class MultiplayerLobbyMapSelector;
class MultiplayerLobbyPresentation;
class MultiplayerLobbyRolePlay;
class MultiplayerLobbySceneUi;

// The lobby, in which friends meet before a match. One of them creates it, the others type its code and stand beside
// him; once all are ready, the match begins on the map that he has chosen. From here players can also go straight into
// a public room of a map.
//
// The manager is an object of the lobby's scene, and ends with it. Everything that the scene sets may be null.
class MultiplayerLobbyManager : public NewestSingleton<MultiplayerLobbyManager>, public RealtimeListener {
public:
    // --- Set by the scene, before this wakes ---
    Ref<GameObject> _lobbyStartWindow, _lobbyRoomWindow, _inputPanel;
    LobbyWindowType _defaultWindow = LobbyWindowType::Start;
    Ref<Text> _inviteCodeText;  // code of the lobby that the player is in
    Ref<Text> _joinCodeText;    // the code that the player types
    Ref<MultiplayerLobbySceneUi> _sceneUi;
    Ref<MultiplayerLobbyMapSelector> _mapSelector;
    int _maxRoomPlayers = 5;  // for maps without a limit of their own
    LobbyPlayerSpawnPoints _playerSpawnPoints;
    MultiplayerLobbyPlayerNamePlateConfig _playerNamePlateConfig;
    Vector3 _hostPreviewRotationOffset{0, 180, 0};
    MultiplayerLobbyConfig _config;

    // --- Buttons of the start window ---
    void CreateRoom();                                               // a private lobby, with the player as its host
    void JoinRoom();                                                 // opens the keypad
    void JoinPublicRoom(const MultiplayerLobbyPublicRoomInfo& map);  // enters a match on the map that anybody can join

    // --- Buttons of the keypad ---
    void InputDigit(int digit) { _joinCodeInputState.AppendDigit(char('0' + digit)); }
    void DeleteLastJoinCodeDigit() { _joinCodeInputState.DeleteLastDigit(); }
    void SetJoinCodeInput(const std::string& text) { _joinCodeInputState.SetInput(text); }
    const std::string& GetJoinCodeInput() const { return _joinCodeInputState.CurrentInput(); }
    void ConnectToRoomByCode();

    // A lobby is for friends and never listed. Whatever the argument, both functions only make sure of that, and only
    // for the host.
    void SetRoomPrivate(bool isPrivate);
    void SetRoomPublic(bool isPublic) { SetRoomPrivate(!isPublic); }

    void ToggleLocalPlayerReadyState();
    void Back();  // to the previous window; from the start window to the main menu
    void LeaveRoomAndReturnToStartWindow();
    void LoadMainMenuScene();
    void CloseWrongCodePopup();

    // --- Asked by the views ---
    LobbyWindowType CurrentWindow() const { return _windowStateController.CurrentWindow; }
    bool IsCurrentRoomPrivate() const;
    bool CanChangeRoomPrivacy() const;  // only the host can, and only before the match begins
    bool AreAllPlayersReady() const;
    const MultiplayerLobbySlotService& Slots() const { return _slotService; }
    // Maps that can be played with anybody.
    std::vector<MultiplayerLobbyPublicRoomInfo> PublicMaps() const { return _publicRooms.Maps(); }

    // --- Called by other parts of the lobby ---
    void ApplyCurrentSelectedMapRoomCapacity(const std::string& mapId);  // after the host has chosen another map
    void StartMultiplayerGame(const std::string& mapId);  // on the host's device, once nothing prevents the match
    void BlockStart(const std::string& why);              // on the host's device: tells him why the match cannot begin
    void LeaveRoomBecause(const std::string& why);        // `why` is then shown in the start window

    void AwakeSingleton() override;
    void Start() override;

    void OnConnectedToMaster() override;
    void OnDisconnected(DisconnectCause cause) override;
    void OnJoinedLobby() override;
    void OnLeftLobby() override { GoOn(); }
    void OnRoomList(const std::vector<RoomInfo>& entries) override;
    void OnCreatedRoom() override;
    void OnCreateRoomFailed(int code, const std::string& text) override;
    void OnJoinedRoom() override;
    void OnJoinRoomFailed(int code, const std::string& text) override;
    void OnLeftRoom() override;
    void OnPlayerEntered(Player& player) override;
    void OnHostSwitched(Player& host) override;
    void OnPlayerLeft(Player& player) override;
    void OnRoomProperties(const ValueTable& changed) override;
    void OnPlayerProperties(Player& player, const ValueTable& changed) override;

private:
    // The room that the player wants to get into, until he is there. A new wish replaces the old one.
    struct Wish {
        enum Kind { None, CreateLobby, JoinByCode, PlayPublicMap } kind = None;
        std::string code = {};                  // of the lobby to join
        std::string mapId = {};                 // of the map to play
        bool regionAsked = false;               // the connection has been switched to the code's region
        std::vector<std::string> servers = {};  // local servers that do not know the code
        std::vector<std::string> refused = {};  // names of rooms that refused the player, or that exist already
    };
    // The service's answer to the last request for a room. Unwanted: it is still due, but the player has changed his
    // mind.
    enum class Answer { None, Due, Unwanted };

    // --- Windows ---
    void ApplyWindowState(LobbyWindowType window);
    void OpenStartWindowWithoutRoom();
    void ShowProblem(const std::string& text);
    void RefreshRoomUi();
    std::string PlayersBesideTheStage() const;
    void RefreshPublicRoomsUi();

    // --- Getting into a room ---
    bool Want(Wish next);
    void WantNothing();
    void GoOn();
    void Fail(const std::string& why);
    bool EnsureRealtimeConnection();
    bool TakeAnswer();
    void AwaitAnswer(bool accepted);
    void TryAnotherRoom();
    static std::string HostDisplayName();  // this player's name, as others see it in his lobby
    void TryCreateRoom();
    void TryPendingJoin();
    Routine TryOtherLocalServers();
    void TryJoinOrCreateDirectPublicMapRoom();
    bool IsRefused(const std::string& roomName) const;
    void CreateDirectPublicMapRoom();
    void HandleJoinedDirectPublicMapRoom();
    Routine LoadRolePlayPlayerPropertiesThenGoOn();

    // --- In a lobby ---
    void HandleJoinedRoomState();
    void PrepareLocalPlayer();
    void ConfigureNetCoreLobbyRoomContext(const std::string& roomName, const std::string& mapId);
    int GetLobbyRoomMaxPlayersForMap(const std::string& mapId) const;
    void LookAfterPlayers();
    void LeaveCurrentLobbyRoom();

    // --- Into the match ---
    void TryAutoStartGameWhenAllPlayersReady();
    Routine StartWhenDelayElapsed();
    void TryStartGame();
    void SetLocalPlayerReadyState(bool isReady);
    void OnStartGame(const RoomEvent& event);
    bool IsActiveMultiplayerGameRoom() const;
    void LoadMultiplayerGameScene(const std::string& mapId);
    Routine LoadMultiplayerGameSceneWithDelay();
    // Starts downloading the map if it is missing. Returns whether it is already here.
    static bool FetchMap(const std::string& mapId);
    static std::string WhyNotPlayable(const std::string& mapId);
    static void SendMultiplayerStartAnalytics(const std::string& mapId);

    Ref<MultiplayerLobbyPresentation> _presentation;
    Ref<MultiplayerLobbyRolePlay> _rolePlay;
    MultiplayerLobbyJoinCodeInputState _joinCodeInputState;
    MultiplayerLobbySlotService _slotService;
    MultiplayerLobbyWindowStateController _windowStateController;
    MultiplayerLobbyPublicRooms _publicRooms;

    Wish _wish;
    Answer _answer = Answer::None;
    bool _wasConnected = false;  // there was a connection since the last failure
    bool _isInLobby = false;     // the player is in a room, and wants to be there
    std::string _whyLeft;        // shown in the start window after leaving
    RoutineHandle _search;       // prepares what the wish needs before it can go on
    RoutineHandle _autoStart;    // starts the match, once all players are ready
    RoutineHandle _loading;      // loads the match
    bool _gameStartRequested = false;
};

}  // namespace game::TarnwickOnline
