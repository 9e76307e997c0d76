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

// Where friends meet before a match. One of them creates a lobby, the others type its code and stand beside him; once
// all are ready, the match begins on the map that he has chosen. From here players also go straight into a public room
// of a map.
//
// It stands in the lobby's scene and goes with it. Everything that the scene sets may be missing.
class MultiplayerLobbyManager : public NewestSingleton<MultiplayerLobbyManager>, public RealtimeListener {
public:
    // --- Set by the scene, before this wakes ---
    Ref<GameObject> _lobbyStartWindow, _lobbyRoomWindow, _inputPanel;
    LobbyWindowType _defaultWindow = LobbyWindowType::Start;
    Ref<Text> _inviteCodeText;  // of the lobby that the player is in
    Ref<Text> _joinCodeText;    // the one that he types
    Ref<MultiplayerLobbySceneUi> _sceneUi;
    Ref<MultiplayerLobbyMapSelector> _mapSelector;
    int _maxRoomPlayers = 5;  // on maps that have no number of their own
    LobbyPlayerSpawnPoints _playerSpawnPoints;
    MultiplayerLobbyPlayerNamePlateConfig _playerNamePlateConfig;
    Vector3 _hostPreviewRotationOffset{0, 180, 0};
    MultiplayerLobbyConfig _config;

    // --- Buttons of the start window ---
    void CreateRoom();                                               // a private lobby, with the player as its host
    void JoinRoom();                                                 // opens the keypad
    void JoinPublicRoom(const MultiplayerLobbyPublicRoomInfo& map);  // into a match on the map, with anybody

    // --- Buttons of the keypad ---
    void InputDigit(int digit) { _joinCodeInputState.AppendDigit(char('0' + digit)); }
    void DeleteLastJoinCodeDigit() { _joinCodeInputState.DeleteLastDigit(); }
    void SetJoinCodeInput(const std::string& text) { _joinCodeInputState.SetInput(text); }
    const std::string& GetJoinCodeInput() const { return _joinCodeInputState.CurrentInput(); }
    void ConnectToRoomByCode();

    // A lobby is for friends and never listed. Whatever is asked of them, these only make sure of that, for its host.
    void SetRoomPrivate(bool isPrivate);
    void SetRoomPublic(bool isPublic) { SetRoomPrivate(!isPublic); }

    void ToggleLocalPlayerReadyState();
    void Back();  // one window; from the first one to the main menu
    void LeaveRoomAndReturnToStartWindow();
    void LoadMainMenuScene();
    void CloseWrongCodePopup();

    // --- What the views ask ---
    LobbyWindowType CurrentWindow() const { return _windowStateController.CurrentWindow; }
    bool IsCurrentRoomPrivate() const;
    bool CanChangeRoomPrivacy() const;  // before the match begins
    bool AreAllPlayersReady() const;
    const MultiplayerLobbySlotService& Slots() const { return _slotService; }
    // Those that can be played with anybody.
    std::vector<MultiplayerLobbyPublicRoomInfo> PublicMaps() const { return _publicRooms.Maps(); }

    // --- What other parts of the lobby tell ---
    void ApplyCurrentSelectedMapRoomCapacity(const std::string& mapId);  // the host has chosen another map
    void StartMultiplayerGame(const std::string& mapId);                 // by the host: nothing is in the way any more
    void BlockStart(const std::string& why);                             // by the host
    void LeaveRoomBecause(const std::string& why);                       // he reads it at the start

    void AwakeSingleton() override;
    void Start() override;

    void OnConnectedToMaster() override;
    void OnDisconnected(DisconnectCause cause) override;
    void OnJoinedLobby() override;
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
    // What the player wants of the service, until he has it. A new wish takes the place of the one before.
    struct Wish {
        enum Kind { None, CreateLobby, JoinByCode, PlayPublicMap } kind = None;
        std::string code = {};                  // to join by
        std::string mapId = {};                 // to play
        bool regionAsked = false;               // the connection was moved to that of the code
        std::vector<std::string> servers = {};  // local ones that do not know the code
        std::vector<std::string> refused = {};  // rooms that did not take him, and names in use
    };
    // Of the service, to the last request for a room.
    enum class Answer { None, Due, Unwanted };

    // --- Windows ---
    void ApplyWindowState(LobbyWindowType window);
    void OpenStartWindowWithoutRoom();
    void ShowProblem(const std::string& text);
    void RefreshRoomUi();
    void RefreshPublicRoomsUi();

    // --- To a room ---
    bool Want(Wish next);
    void WantNothing();
    void GoOn();
    void Fail(const std::string& why);
    bool EnsureRealtimeConnection();
    bool TakeAnswer();
    void AwaitAnswer(bool accepted);
    void TryAnotherRoom();
    static std::string HostDisplayName();  // of the player, when a lobby is his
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
    Routine LoadMultiplayerGameSceneWithDelay(std::string mapId);
    static bool FetchMap(const std::string& mapId);  // unless it is here, which this answers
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
    bool _wasConnected = false;  // since the last time that this failed
    bool _isInLobby = false;     // a room that the player wants to be in
    std::string _whyLeft;        // he reads it in the start window
    RoutineHandle _search;       // for what the wish needs before it can go on
    RoutineHandle _autoStart;    // all are ready
    RoutineHandle _loading;      // of the match
    bool _gameStartRequested = false;
};

}  // namespace game::TarnwickOnline
