#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/base/Component.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbySkinSelectionUtility.h"
#include "online/lobby/MultiplayerLobbyWindowStateController.h"

namespace game::TarnwickOnline {

class MultiplayerLobbyManager;
class MultiplayerLobbyPlayerPreview;

// Shows what players see of the lobby besides its windows: the stage with everybody on it, the camera that glides over
// it, the popup with problems, and the loading screen of a match. The MultiplayerLobbyManager on the same object calls
// it.
class MultiplayerLobbyPresentation : public Component {
public:
    // --- Set by the scene ---
    Ref<Camera> _lobbyCamera;
    Ref<Transform> _lobbyViewTransform;  // the camera's place in the start window and at the keypad
    Ref<Transform> _roomViewTransform;
    // A skin that gets a camera view of its own while its player stands there alone.
    struct LobbySkinCameraView {
        int _skinId = 0;
        Ref<Transform> _cameraViewTransform;
    };
    std::vector<LobbySkinCameraView> _skinCameraViews;
    bool _applySkinCameraViewsInRoom = false;    // the views of the skins also count while the player is in a room
    float _lobbyCameraAnimationDuration = 0.6f;  // seconds from one view to the other; 0: at once
    float _lobbyCameraArcHeight = 0.5f;          // metres that the camera rises on its way
    Ref<GameObject> _hostPreviewPrefab;          // carries a MultiplayerLobbyPlayerPreview
    Ref<GameObject> _loadingScreenPrefab;
    bool _spawnHostPreviewOnStart = true;
    std::string _lobbyPlayerPrefabPath = MultiplayerLobbyConstants::DefaultLobbyPlayerPrefabPath;
    Ref<GameObject> _wrongCodePopup;
    Ref<Text> _wrongCodePopupMessageText;
    Ref<Button> _wrongCodePopupCloseButton;

    // The camera glides to the window's view, and the name plates are shown in a room only.
    void ApplyWindow(LobbyWindowType window);

    // --- The players on the stage ---
    // In a room: moves the player's avatar to his slot. All players see it.
    void TrySpawnOrMoveLocalLobbyPlayer();
    void ForgetLocalLobbyPlayer();     // after the service has removed the avatar
    void CleanupLobbyPlayerObjects();  // on this device only
    // Outside a room: shows this device's player to himself, alone.
    void ShowHostPreview();
    void ClearHostPreview();
    void RefreshLocalPlayerDisplayName();  // called after the player has changed his name

    // --- Into the match ---
    void HideLobbyPresentation();  // hides the players; the manager hides the windows
    void ShowLoadingScreen();
    void HideLoadingScreen();

    // --- The popup ---
    static constexpr const char* WrongCodePopupDefaultMessage = "Wrong code!\nTry again";
    void ShowWrongCodePopup(const std::string& message);
    void HideWrongCodePopup();

    void Wake() override;
    void OnDestroy() override { _lobbyCameraTween.Kill(); }

private:
    void OnLocalLobbySkinChanged(SkinsSelectionConfig::SkinCategoryTypes category);
    const Ref<Transform>& ViewOf(LobbyWindowType window) const;
    void MoveCamera(const Pose& target);
    float CameraProgress() const { return progress; }
    void SetCameraProgress(float part);

    Tween _lobbyCameraTween;
    std::optional<Pose> _lobbyCameraTarget;  // empty until the camera has been placed
    Pose start;                              // where the current move began
    float progress = 0;                      // of the current move, 0 to 1

    Ref<MultiplayerLobbyPlayerPreview> _hostPreviewInstance;
    Ref<GameObject> _localLobbyPlayerInstance, _loadingScreenInstance;
};

}  // namespace game::TarnwickOnline
