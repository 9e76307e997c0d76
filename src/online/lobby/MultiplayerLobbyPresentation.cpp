#include "online/lobby/MultiplayerLobbyPresentation.h"

#include <algorithm>
#include <cmath>

#include "core/Format.h"
#include "economy/skins/PlayerSkinManager.h"
#include "engine/base/Log.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/MultiplayerLobbyManager.h"
#include "online/lobby/MultiplayerLobbyNetworkPlayer.h"
#include "online/lobby/MultiplayerLobbyPlayerPropertyUtility.h"

namespace game::TarnwickOnline {

using Category = SkinsSelectionConfig::SkinCategoryTypes;
using Skins = MultiplayerLobbySkinSelectionUtility;

namespace {

// Whether two views are too close to each other to be worth a move of the camera.
bool IsSame(const Pose& a, const Pose& b) {
    constexpr float nearSquared = 0.0001f, smallAngle = 0.01f;  // square metres, degrees
    return (a.position - b.position).SqrLength() <= nearSquared &&
           Quaternion::Angle(a.rotation, b.rotation) <= smallAngle;
}

}  // namespace

// --- The camera ---

void MultiplayerLobbyPresentation::ApplyWindow(LobbyWindowType window) {
    for (auto* player : FindComponents<MultiplayerLobbyPlayerPreview>(true))
        player->SetNamePlateVisible(window == LobbyWindowType::Room);
    if (const auto& view = ViewOf(window); _lobbyCamera && view) MoveCamera(view->GetPose());
}

const Ref<Transform>& MultiplayerLobbyPresentation::ViewOf(LobbyWindowType window) const {
    const bool isRoom = window == LobbyWindowType::Room;
    if (!_skinCameraViews.empty() && (!isRoom || _applySkinCameraViewsInRoom)) {
        // The player's properties keep the skin of the last visit until he asks for a room.
        const auto skin = Skins::TryGetSavedSkinNumber(Skins::BuildSavedSkinProperties(), Category::Skins);
        for (const LobbySkinCameraView& view : _skinCameraViews)
            if (view._skinId == skin && view._cameraViewTransform) return view._cameraViewTransform;
    }
    return isRoom ? _roomViewTransform : _lobbyViewTransform;
}

void MultiplayerLobbyPresentation::Wake() {
    PlayerSkinManager::OnSkinChanged->Add(*this, &MultiplayerLobbyPresentation::OnLocalLobbySkinChanged);
}

void MultiplayerLobbyPresentation::OnLocalLobbySkinChanged(Category category) {
    if (category != Category::Skins) return;
    Realtime().Me().SetProperties(Skins::BuildSavedSkinProperties());
    const MultiplayerLobbyManager* lobby = MultiplayerLobbyManager::Instance();
    ApplyWindow(lobby ? lobby->CurrentWindow() : LobbyWindowType::Start);
}

void MultiplayerLobbyPresentation::MoveCamera(const Pose& target) {
    if (_lobbyCameraTarget && IsSame(*_lobbyCameraTarget, target)) return;
    const bool glides = _lobbyCameraTarget && _lobbyCameraAnimationDuration > 0;
    _lobbyCameraTarget = target;
    _lobbyCameraTween.Kill();
    start = _lobbyCamera->transform.GetPose();
    progress = 0;
    if (!glides) return SetCameraProgress(1);
    _lobbyCameraTween =
        Tweens::Value(*this, &MultiplayerLobbyPresentation::CameraProgress,
                      &MultiplayerLobbyPresentation::SetCameraProgress, 1.0f, _lobbyCameraAnimationDuration)
            .Ease(Ease::InOutSine);
}

void MultiplayerLobbyPresentation::SetCameraProgress(float part) {
    progress = part;
    const float arc = part >= 1 ? 0 : std::sin(std::max(part, 0.0f) * Pi) * _lobbyCameraArcHeight;
    const Pose& end = *_lobbyCameraTarget;
    _lobbyCamera->transform.SetPose(
        Vector3::LerpUnclamped(start.position, end.position, part) + Vector3(0, arc, 0),
        part >= 1 ? end.rotation : Quaternion::SlerpUnclamped(start.rotation, end.rotation, part));
}

// --- The players on the stage ---

void MultiplayerLobbyPresentation::TrySpawnOrMoveLocalLobbyPlayer() {
    if (!Realtime().InRoom()) return;
    if (!Realtime().IsHost()) ClearHostPreview();  // the preview stands in the place of the host
    const MultiplayerLobbySlotService& slots = MultiplayerLobbyManager::Instance()->Slots();
    const auto slot = slots.TryGetPlayerSlot(Realtime().Me());
    if (!slot) return;  // the host will assign one, if the stage has room
    const auto place = slots.TryGetPlayerSpawnPose(*slot);
    if (!place) return Log::Error(Format("Multiplayer lobby spawn point is missing for slot {0}.", *slot));
    if (_localLobbyPlayerInstance) {
        _localLobbyPlayerInstance->GetTransform().SetPose(place->position, place->rotation);
        return;
    }
    _localLobbyPlayerInstance = Realtime().Instantiate(_lobbyPlayerPrefabPath, place->position, place->rotation,
                                                       {*slot, Skins::BuildSavedSkinProperties()});
    ClearHostPreview();
}

void MultiplayerLobbyPresentation::ForgetLocalLobbyPlayer() { _localLobbyPlayerInstance = nullptr; }

void MultiplayerLobbyPresentation::CleanupLobbyPlayerObjects() {
    for (auto* player : FindComponents<MultiplayerLobbyNetworkPlayer>(true)) {
        player->gameObject.SetActive(false);
        Destroy(player->gameObject);
    }
    ForgetLocalLobbyPlayer();
}

void MultiplayerLobbyPresentation::ShowHostPreview() {
    ClearHostPreview();
    const MultiplayerLobbyManager* lobby = MultiplayerLobbyManager::Instance();
    const auto place = lobby ? lobby->Slots().TryGetPlayerSpawnPose(0) : std::nullopt;
    if (!_hostPreviewPrefab || !place || Realtime().InRoom()) return;
    GameObject& figure = Instantiate(*_hostPreviewPrefab, place->position, place->rotation);
    _hostPreviewInstance = figure.GetComponent<MultiplayerLobbyPlayerPreview>();
    _hostPreviewInstance->ApplyNamePlateOffsetY(lobby->Slots().GetPlayerNamePlateOffsetY(0));
    _hostPreviewInstance->ApplyAppearance();
    _hostPreviewInstance->SetNamePlateVisible(lobby->CurrentWindow() == LobbyWindowType::Room);
    RefreshLocalPlayerDisplayName();
}

void MultiplayerLobbyPresentation::ClearHostPreview() {
    if (_hostPreviewInstance) Destroy(_hostPreviewInstance->gameObject);
    _hostPreviewInstance = nullptr;
}

void MultiplayerLobbyPresentation::RefreshLocalPlayerDisplayName() {
    if (_hostPreviewInstance)
        _hostPreviewInstance->ApplyLobbyPlayerInfo(
            MultiplayerLobbyPlayerPropertyUtility::GetPlayerDisplayName(Realtime().Me()), false);
    for (auto* player : FindComponents<MultiplayerLobbyNetworkPlayer>(true))
        if (const Player* owner = player->Owner(); owner && owner->IsMe()) player->Refresh();
}

// --- Into the match ---

void MultiplayerLobbyPresentation::HideLobbyPresentation() {
    for (auto* player : FindComponents<MultiplayerLobbyNetworkPlayer>()) player->gameObject.SetActive(false);
    ClearHostPreview();
}

void MultiplayerLobbyPresentation::ShowLoadingScreen() {
    if (!_loadingScreenInstance && _loadingScreenPrefab) _loadingScreenInstance = Instantiate(*_loadingScreenPrefab);
    if (_loadingScreenInstance) _loadingScreenInstance->SetActive(true);
}

void MultiplayerLobbyPresentation::HideLoadingScreen() {
    if (_loadingScreenInstance) _loadingScreenInstance->SetActive(false);
}

// --- The popup ---

void MultiplayerLobbyPresentation::ShowWrongCodePopup(const std::string& message) {
    if (_wrongCodePopupMessageText) _wrongCodePopupMessageText->SetText(message);
    if (_wrongCodePopup) _wrongCodePopup->SetActive(true);
}

void MultiplayerLobbyPresentation::HideWrongCodePopup() {
    if (_wrongCodePopup) _wrongCodePopup->SetActive(false);
}

}  // namespace game::TarnwickOnline
