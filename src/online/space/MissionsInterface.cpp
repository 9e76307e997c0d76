#include "online/space/MissionsInterface.h"

#include "core/Format.h"
#include "core/Glyphs.h"
#include "engine/anim/Tween.h"
#include "engine/base/Coroutine.h"
#include "engine/ui/Widgets.h"
#include "modes/MissionsController.h"
#include "player/MessageOnTheScreen.h"

namespace game::TarnwickOnline {

// Shows the current state, as the missions may have begun before this screen existed.
void MissionsInterface::Start() {
    const auto missions = MissionsController::Instance();
    if (!missions) return;
    missions->ShowOnScreen();
    // The panels of the mission would lie over the messages to the player.
    if (auto* message = MessageOnTheScreen::Instance())
        message->GetComponent<CanvasRect>()->SetAnchoredPosition({0, -212});
}

void MissionsInterface::SetMissionDescription(const std::string& text) {
    if (!_currentMissionLabel) return;
    _currentMissionLabel->SetText(text);
    _currentMissionLabel->transform.Parent()->gameObject.SetActive(!text.empty());
}

void MissionsInterface::ShowLeftCountHolder(bool active) {
    if (_leftCountHolder) _leftCountHolder->SetActive(active);
}

void MissionsInterface::SetLeftCount(int current, int max) {
    if (_leftCountLabel) _leftCountLabel->SetText(Format("{0}/{1}", current, max));
}

void MissionsInterface::ShowCompleteWindow() {
    if (_completeWindow) _completeWindow->SetActive(true);
}

void MissionsInterface::HideCompleteWindow() {
    if (_completeWindow) _completeWindow->SetActive(false);
}

void MissionsInterface::ShowMissionStatus(bool isStart) {
    if (!_missionStatusLabel || !gameObject.ActiveInHierarchy()) return;
    _missionStatusText->SetText(isStart ? "Mission Started" : "Mission Complete");
    StopRoutine(banner);
    banner = StartRoutine(Banner());
}

Routine MissionsInterface::Banner() {
    _missionStatusLabel->gameObject.SetActive(true);
    _missionStatusLabel->alpha = 1;
    co_await Seconds(1.5f);
    Tweens::Fade(*_missionStatusLabel, 0, 0.8f);
    co_await Seconds(1);
    _missionStatusLabel->gameObject.SetActive(false);
}

// Ends the banner when the player dies, as its routine ends too.
void MissionsInterface::OnDisable() {
    if (_missionStatusLabel) _missionStatusLabel->gameObject.SetActive(false);
}

void MissionsInterface::PointTo(std::optional<Vector3> place) {
    target = place;
    if (!target && pointer) Destroy(pointer->gameObject);
}

void MissionsInterface::LateUpdate() {
    if (!target) return;
    if (!pointers) pointers = FindComponent<PointerManager>();
    if (pointers && !pointer) pointer = pointers->MakeIcon(Glyph("star"));
    if (pointer) pointers->Point(*pointer, *target);
}

}  // namespace game::TarnwickOnline
