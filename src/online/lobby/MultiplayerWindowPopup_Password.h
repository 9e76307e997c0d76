#pragma once

#include <functional>

#include "engine/ui/InputField.h"
#include "online/lobby/ServerRoomInfo.h"

namespace game::TarnwickOnline {

// Asks for the password of a room. Only the room's server knows whether it is right.
class MultiplayerWindowPopup_Password : public Component {
public:
    Ref<InputField> _passwordField;
    Ref<GameObject> _wrongPasswordTitle;

    // `onSuccess` gets the room together with the password that was typed.
    void Show(const ServerRoomInfo& room, std::function<void(const ServerRoomInfo&)> onSuccess);
    void CheckPassword();
    void OnWrongPassword();
    void ResetField() { _passwordField->SetText(""); }
    void Hide();

private:
    ServerRoomInfo _roomInfo;
    std::function<void(const ServerRoomInfo&)> _onSuccess;
};

}  // namespace game::TarnwickOnline
