#include "player/DeathScreenMain.h"

#include "core/WindowOverGame.h"
#include "core/iOSManager.h"
#include "engine/ui/CanvasGroup.h"
#include "online/session/chat/Chat.h"
#include "player/GamePlayStatsTracker.h"

namespace game {

void DeathScreenMain::Wake() {
    if (!iOSManager::IsIOS()) return;
    for (const Ref<GameObject>& object : _hideInIos)
        if (object) object->SetActive(false);
}

// The chat beside the game is closed too: otherwise its field would have the keyboard when the player goes on.
void DeathScreenMain::CloseWindows() {
    if (const auto chat = TarnwickOnline::Chat::Instance()) chat->Close();
    for (WindowOverGame* window : FindComponents<WindowOverGame>()) window->gameObject.SetActive(false);
}

// The last clicks and taps of a fight must press nothing here, as one of the buttons clears the map.
Routine DeathScreenMain::LetPlayerRead() {
    CanvasGroup& buttons = *GetComponent<CanvasGroup>();
    buttons.interactable = false;
    co_await RealSeconds(1);
    buttons.interactable = true;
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
