#include "online/lobby/MultiplayerWindowPopup_Password.h"

#include "engine/ui/CanvasSystem.h"

namespace game::TarnwickOnline {

void MultiplayerWindowPopup_Password::Show(const ServerRoomInfo& room,
                                           std::function<void(const ServerRoomInfo&)> onSuccess) {
    _roomInfo = room;
    _onSuccess = std::move(onSuccess);
    ResetField();
    _wrongPasswordTitle->SetActive(false);
    gameObject.SetActive(true);
}

void MultiplayerWindowPopup_Password::CheckPassword() {
    _wrongPasswordTitle->SetActive(false);
    _roomInfo.Password = _passwordField->GetText();
    if (const auto ask = _onSuccess) ask(_roomInfo);
}

void MultiplayerWindowPopup_Password::OnWrongPassword() {
    _wrongPasswordTitle->SetActive(true);
    ResetField();
    Canvases().Select(&_passwordField->gameObject);
}

void MultiplayerWindowPopup_Password::Hide() {
    ResetField();
    _onSuccess = {};
    gameObject.SetActive(false);
}

}  // namespace game::TarnwickOnline
