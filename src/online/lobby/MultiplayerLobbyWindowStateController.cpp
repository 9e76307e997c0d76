#include "online/lobby/MultiplayerLobbyWindowStateController.h"

namespace game::TarnwickOnline {

void MultiplayerLobbyWindowStateController::ApplyWindowState(LobbyWindowType window) {
    if (window != LobbyWindowType::JoinRoom) PreviousWindow = window;
    CurrentWindow = window;
    if (_lobbyStartWindow) _lobbyStartWindow->SetActive(window == LobbyWindowType::Start);
    if (_lobbyRoomWindow) _lobbyRoomWindow->SetActive(window == LobbyWindowType::Room);
    if (_inputPanel) _inputPanel->SetActive(window == LobbyWindowType::JoinRoom);
}

void MultiplayerLobbyWindowStateController::HideInputPanel() {
    if (_inputPanel) _inputPanel->SetActive(false);
}

}  // namespace game::TarnwickOnline
