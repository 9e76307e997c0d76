#include "player/DeathScreenMain.h"

#include "core/WindowOverGame.h"
#include "core/iOSManager.h"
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
    gameObject.SetActive(true);
}

void DeathScreenMain::Hide() {
    if (auto* stats = GamePlayStatsTracker::Instance()) stats->OnGameStarted();
    gameObject.SetActive(false);
}

}  // namespace game
