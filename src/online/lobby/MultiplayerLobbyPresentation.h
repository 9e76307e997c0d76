#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbyWindowStateController.h"

namespace game::TarnwickOnline {

class MultiplayerLobbyPlayerPreview;

// What players see of the lobby besides its windows: the stage with everybody on it, the camera that glides over it,
// the popup that says what went wrong, and the screen that covers the way into the match. The lobby manager, on the
// same object, says when.
class MultiplayerLobbyPresentation : public Component {
public:
    // --- Set by the scene ---
    Ref<Camera> _lobbyCamera;
    Ref<Transform> _lobbyViewTransform;  // of the camera in the start window and at the keypad
    Ref<Transform> _roomViewTransform;
    Ref<GameObject> _hostPreviewPrefab;  // carries a MultiplayerLobbyPlayerPreview
    Ref<GameObject> _loadingScreenPrefab;
    bool _spawnHostPreviewOnStart = true;
    std::string _lobbyPlayerPrefabPath = MultiplayerLobbyConstants::DefaultLobbyPlayerPrefabPath;
    Ref<GameObject> _wrongCodePopup;
    Ref<Text> _wrongCodePopupMessageText;
    Ref<Button> _wrongCodePopupCloseButton;

    // The camera glides to the window's view, and the name plates are shown in a room only.
    void ApplyWindow(LobbyWindowType window);

    // --- The players on the stage ---
    // In a room: the player's avatar comes to his slot, which all see.
    void TrySpawnOrMoveLocalLobbyPlayer();
    void ForgetLocalLobbyPlayer();     // the service has taken it away
    void CleanupLobbyPlayerObjects();  // on this device only
    // Outside a room the player sees himself, alone.
    void ShowHostPreview();
    void ClearHostPreview();
    void RefreshLocalPlayerDisplayName();  // he has another one

    // --- Into the match ---
    void HideLobbyPresentation();  // windows are the manager's
    void ShowLoadingScreen();
    void HideLoadingScreen();

    // --- The popup ---
    static constexpr const char* WrongCodePopupDefaultMessage = "Wrong code!\nTry again";
    void ShowWrongCodePopup(const std::string& message);
    void HideWrongCodePopup();
};

}  // namespace game::TarnwickOnline
