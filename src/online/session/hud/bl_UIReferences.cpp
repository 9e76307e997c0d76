#include "online/session/hud/bl_UIReferences.h"

#include "core/Format.h"
#include "engine/anim/Tween.h"
#include "engine/ui/Widgets.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/hud/bl_RoomNotificationsUI.h"

namespace game::TarnwickOnline {

void bl_UIReferences::FinalFade(bool fadeIn, float delay) {
    Tweens::Kill(*blackScreen);
    blackScreen->gameObject.SetActive(true);
    Tweens::Fade(*blackScreen, fadeIn ? 1 : 0, 1).Delay(delay).OnComplete([this, fadeIn] {
        blackScreen->gameObject.SetActive(fadeIn);
    });
}

void bl_UIReferences::OnEnable() { bl_EventHandler::onPickUpHealth->Add(*this, &bl_UIReferences::OnPicUpMedKit); }
void bl_UIReferences::OnDisable() { bl_EventHandler::onPickUpHealth->Remove(*this, &bl_UIReferences::OnPicUpMedKit); }

void bl_UIReferences::OnPicUpMedKit(int amount) { ZarvekLocalNotification(Format("+{0} Health", amount)); }

}  // namespace game::TarnwickOnline
