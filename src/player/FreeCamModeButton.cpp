#include "player/FreeCamModeButton.h"

#include "catalogue/IGravityGun.h"
#include "core/ModeRules.h"
#include "core/iOSManager.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/InCarButton.h"
#include "player/MainUIManager.h"
#include "player/MessageOnTheScreen.h"
#include "player/SwitchUiVisibilityButton.h"
#include "player/ViewController.h"
#include "player/iOSSaves.h"

namespace game {

void FreeCamModeButton::AwakeSingleton() {
    if (iOSManager::IsIOS() && iOSSaves::LastGameType() != Map::GameType::Editor) gameObject.SetActive(false);
}

void FreeCamModeButton::CheckOpen() {
    if (adsIco) adsIco->SetActive(false);
}

void FreeCamModeButton::ActivateFreeCam() {
    const auto player = Ombrevo::Kestrune::Character::Instance();
    if (!player) return;
    freeCam = player->freeCamMode = !player->freeCamMode;
    if (auto* message = MessageOnTheScreen::Instance()) {
        constexpr std::string_view wayOut = "Press that button again to turn off free cam";
        if (!freeCam)
            message->TakeBack(wayOut);
        else if (!ModeRules::Current().BuildsCompositions())
            message->ShowMesage(wayOut);
    }
    if (player->characterHealth) player->characterHealth->immortalForever = freeCam;
    // The button that holds things is hidden during the flight, so what it holds would hang in the air.
    if (IGravityGun* gun = freeCam ? player->GravityGun() : nullptr) {
        gun->Throw();
        gun->SwitchBuildingMode(false);
    }
    if (const auto hud = MainUIManager::Instance(); hud && hud->inCarButton) hud->inCarButton->Deactivate();
    if (uiToogle) {
        if (!freeCam && !uiToogle->Visible()) uiToogle->OnClick();
        uiToogle->gameObject.SetActive(freeCam);
    }
    if (slowmoButton) slowmoButton->SetActive(freeCam);
    const ViewController* view = ViewController::Instance();
    for (const Ref<GameObject>& object : objectsToSwitch)
        if (object) object->SetActive(!freeCam && !(view && view->IsHiddenFromDriver(*object)));
    if (_healthPanel && !iOSManager::IsIOS()) _healthPanel->SetActive(!freeCam);
    CheckOpen();
}

}  // namespace game
