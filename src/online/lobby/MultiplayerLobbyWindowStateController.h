#pragma once

#include "engine/base/GameObject.h"

namespace game::TarnwickOnline {

enum class LobbyWindowType {
    Start,    // create a lobby, join one, or play a public map
    Room,     // in a lobby
    JoinRoom  // the keypad for a code
};

// Shows one of the lobby's three windows, and knows where the keypad leads back to.
class MultiplayerLobbyWindowStateController {
public:
    Ref<GameObject> _lobbyStartWindow, _lobbyRoomWindow, _inputPanel;

    LobbyWindowType CurrentWindow = LobbyWindowType::Start;
    LobbyWindowType PreviousWindow = LobbyWindowType::Start;  // the last one that was not the keypad

    void ApplyWindowState(LobbyWindowType window);
    void OpenJoinRoomWindow() { ApplyWindowState(LobbyWindowType::JoinRoom); }
    LobbyWindowType GetWindowToReturnFromJoinRoom() const { return PreviousWindow; }
    bool InputPanelOpened() const { return CurrentWindow == LobbyWindowType::JoinRoom; }
    void HideInputPanel();  // CurrentWindow does not change
};

}  // namespace game::TarnwickOnline
