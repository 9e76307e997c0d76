#include "player/DeathObject.h"

#include "economy/skins/LoadCharacterSkin.h"
#include "economy/skins/SkinIdHolder.h"
#include "player/InCarButton.h"
#include "player/MainUIManager.h"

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
    if (auto* body = GetComponentInChildren<SkinManagement::LoadCharacterSkin>(true)) {
        body->BlockDetahObject = true;
        body->SetSkin(id, 0);
        return;
    }
    if (_skinIdHolders.empty())
        for (SkinIdHolder* skin : GetComponentsInChildren<SkinIdHolder>(true)) _skinIdHolders.emplace_back(skin);
    for (const Ref<SkinIdHolder>& skin : _skinIdHolders)
        if (skin) skin->gameObject.SetActive(skin->skinId == id);
}

void DeathObject::OnEnable() {
    if (const auto hud = MainUIManager::Instance(); hud && hud->inCarButton)
        hud->inCarButton->gameObject.SetActive(false);
}

}  // namespace game
