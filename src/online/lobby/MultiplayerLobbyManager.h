#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/net/RealtimeListener.h"
#include "engine/ui/Text.h"
#include "online/lobby/MultiplayerLobbyConfig.h"
#include "online/lobby/MultiplayerLobbyInviteCodeUtility.h"
#include "online/lobby/MultiplayerLobbyJoinCodeInputState.h"
#include "online/lobby/MultiplayerLobbyPublicRoomInfo.h"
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
    void InputDigit(int digit);
    void AppendJoinCodeDigit(char digit);
    void DeleteLastJoinCodeDigit();
    void SetJoinCodeInput(const std::string& text);
    const std::string& GetJoinCodeInput() const { return _joinCodeInputState.CurrentInput(); }
    void ConnectToRoomByCode();
    void CloseWrongCodePopup();  // and another code can be typed

    // --- Buttons of the lobby ---
    void ToggleLocalPlayerReadyState();
    void SetRoomPrivate(bool isPrivate);  // a lobby is private whatever is said
    void SetRoomPublic(bool isPublic);

    // --- Going ---
    void Back();  // one window
    void OpenStartWindow();
    void OpenRoomWindow();
    void LeaveRoomAndReturnToStartWindow();
    void LoadMainMenuScene();

    // --- What the views ask ---
    const std::string& CurrentInviteCode() const { return MultiplayerLobbyInviteCodeUtility::CurrentInviteCode(); }
    LobbyWindowType CurrentWindow() const { return _windowStateController.CurrentWindow; }
    bool InputPanelOpened() const { return _windowStateController.InputPanelOpened(); }
    bool IsCurrentRoomPrivate() const;
    bool CanChangeRoomPrivacy() const;
    bool AreAllPlayersReady() const;
    const MultiplayerLobbySlotService& Slots() const { return _slotService; }
    // The maps that can be played with anybody, in the order in which they are shown.
    const std::vector<MultiplayerLobbyPublicRoomInfo>& PublicRooms() const { return _publicRoomsSnapshot; }

    // --- What the views tell ---
    void ApplyCurrentSelectedMapRoomCapacity(const std::string& mapId);  // the host has chosen another map

private:
    MultiplayerLobbyJoinCodeInputState _joinCodeInputState;
    MultiplayerLobbySlotService _slotService;
    MultiplayerLobbyWindowStateController _windowStateController;
    std::vector<MultiplayerLobbyPublicRoomInfo> _publicRoomsSnapshot;
};

}  // namespace game::TarnwickOnline
