#include "player/DeathObject.h"

#include "economy/SkinIdHolder.h"
#include "player/GamePlayStatsTracker.h"
#include "player/InCarButton.h"
#include "player/MainUIManager.h"
#include "player/iOSManager.h"

namespace game {

void DeathObject::Show() {
    gameObject.SetActive(true);
    if (DeathObj) DeathObj->SetActive(true);
}

void DeathObject::Hide() {
    gameObject.SetActive(false);
    if (DeathObj) DeathObj->SetActive(false);
}

void DeathObject::SetSkin(int id) {
    if (_skinIdHolders.empty())
        for (SkinIdHolder* skin : GetComponentsInChildren<SkinIdHolder>(true)) _skinIdHolders.emplace_back(skin);
    for (const Ref<SkinIdHolder>& skin : _skinIdHolders)
        if (skin) skin->gameObject.SetActive(skin->skinId == id);
}

void DeathObject::OnEnable() {
    if (const auto hud = MainUIManager::Instance(); hud && hud->inCarButton)
        hud->inCarButton->gameObject.SetActive(false);
}

void DeathScreenMain::Wake() {
    if (!iOSManager::IsIOS()) return;
    for (const Ref<GameObject>& object : _hideInIos)
        if (object) object->SetActive(false);
}

void DeathScreenMain::Show() {
    if (auto* stats = GamePlayStatsTracker::Instance()) stats->OnGameStopped();
    gameObject.SetActive(true);
}

void DeathScreenMain::Hide() {
    if (auto* stats = GamePlayStatsTracker::Instance()) stats->OnGameStarted();
    gameObject.SetActive(false);
}

}  // namespace game
