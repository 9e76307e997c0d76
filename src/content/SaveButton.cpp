#include "content/SaveButton.h"

#include "content/KelvaryBuilder.h"
#include "content/SaveManager.h"
#include "content/SavePresetsManager.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "player/ChangeWeaponPanel.h"
#include "player/FreeCamModeButton.h"
#include "player/LocalPlayer.h"
#include "player/MainUIManager.h"
#include "player/SlowMoButton.h"
#include "player/iOSSaves.h"

namespace game {

void SaveButton::Start() {
    const bool composing = Saver::Instance() != nullptr;
    if (buttonMode == SaveButtonMode::OpenSaveMenu && enableOnKelvary != composing) Hide();
    if (iOSSaves::IsMissionPlay() && !GetScenes().Find("KelvaryRoom")) Hide();
}

void SaveButton::OnDestroy() {
    if (Instance() == this) instance = Ref<SaveButton>();
}

void SaveButton::OnClick() {
    if (buttonMode == SaveButtonMode::OpenSaveMenu) {
        if (savePresetsManager) savePresetsManager->Open(true);
    } else if (auto* saves = SaveManager::Instance()) {
        saves->TypePresetName();
    }
}

Routine KelvaryRoomManager::SetUp() {
    while (!LocalPlayer::Instance()) co_await NextFrame();
    if (auto* camera = FreeCamModeButton::Instance()) {
        camera->ActivateFreeCam();
        camera->gameObject.SetActive(false);
    }
    if (auto* slow = FindComponent<SlowMoButton>(true)) slow->gameObject.SetActive(false);
    if (auto hud = MainUIManager::Instance()) hud->KelvaryRoomActivate();
    if (auto* weapons = ChangeWeaponPanel::Instance()) weapons->gameObject.SetActive(false);
}

// The anchor stands in the middle of the room.
static const SceneBuilder room("KelvaryRoom", 700, "Composition", [](Scene&) {
    GameObject::Create("Saver").AddComponent<Saver>();
    GameObject::Create("KelvaryRoomManager").AddComponent<KelvaryRoomManager>();
});

}  // namespace game
