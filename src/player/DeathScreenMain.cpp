#include "player/DeathScreenMain.h"

#include "core/WindowOverGame.h"
#include "core/iOSManager.h"
#include "engine/input/Input.h"
#include "engine/ui/CanvasGroup.h"
#include "player/GamePlayStatsTracker.h"

namespace game {

void DeathScreenMain::Wake() {
    if (!iOSManager::IsIOS()) return;
    for (const Ref<GameObject>& object : _hideInIos)
        if (object) object->SetActive(false);
}

void DeathScreenMain::CloseWindows() {
    for (WindowOverGame* window : FindComponents<WindowOverGame>()) window->gameObject.SetActive(false);
}

void DeathScreenMain::Show() {
    if (auto* stats = GamePlayStatsTracker::Instance()) stats->OnGameStopped();
    CloseWindows();
    // Whoever dies in a fight clicks on for a moment, and the pointer may come back on a button that clears the map.
    auto& buttons = *GetComponent<CanvasGroup>();
    buttons.interactable = !Input().HoldsMouse();
    gameObject.SetActive(true);
    if (!buttons.interactable) StartRoutine(AwaitReader());
}

Routine DeathScreenMain::AwaitReader() {
    co_await RealSeconds(1);
    GetComponent<CanvasGroup>()->interactable = true;
}

void DeathScreenMain::Hide() {
    if (auto* stats = GamePlayStatsTracker::Instance()) stats->OnGameStarted();
    gameObject.SetActive(false);
}

}  // namespace game
