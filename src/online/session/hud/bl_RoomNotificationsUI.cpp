#include "online/session/hud/bl_RoomNotificationsUI.h"

#include "engine/base/Clock.h"
#include "online/session/bl_EventHandler.h"

namespace game::TarnwickOnline {

ZarvekLocalNotification::ZarvekLocalNotification(std::string message) : Message(std::move(message)) {
    bl_EventHandler::onLocalNotification->Raise(*this);
}

void bl_RoomNotificationsUI::OnEnable() {
    bl_EventHandler::onLocalNotification->Add(*this, &bl_RoomNotificationsUI::Show);
}

void bl_RoomNotificationsUI::OnDisable() {
    bl_EventHandler::onLocalNotification->Remove(*this, &bl_RoomNotificationsUI::Show);
}

void bl_RoomNotificationsUI::Show(const ZarvekLocalNotification& notice) {
    listHandler.InstatiateAndGet<bl_UILeftNotifier>().SetInfo(notice.Message, showTime);
}

void bl_UILeftNotifier::SetInfo(const std::string& message, float seconds) {
    text->SetText(message);
    endsAt = Time().Now() + seconds;
}

void bl_UILeftNotifier::Update() {
    if (Time().Now() >= endsAt) gameObject.SetActive(false);
}

}  // namespace game::TarnwickOnline
