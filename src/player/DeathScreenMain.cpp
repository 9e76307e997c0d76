#include "player/DeathScreenMain.h"

#include <algorithm>

#include "core/WindowOverGame.h"
#include "core/iOSManager.h"
#include "engine/input/Input.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasSystem.h"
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

// The last clicks and taps of a fight must press nothing here, as one of the buttons clears the map. So the buttons
// wait for a second, and on until the player pauses.
Routine DeathScreenMain::LetPlayerRead() {
    CanvasGroup& buttons = *GetComponent<CanvasGroup>();
    buttons.interactable = false;
    for (double end = Time().RealNow() + 1; Time().RealNow() < end;) {
        co_await NextFrame();
        for (const PointerEvent& event : Input().PointerEvents())
            if (event.kind == PointerEvent::Kind::Down && event.pointer < CanvasSystem::FirstByName)
                end = std::max(end, Time().RealNow() + 0.5);
    }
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
