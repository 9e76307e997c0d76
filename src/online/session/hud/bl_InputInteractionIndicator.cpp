#include "online/session/hud/bl_InputInteractionIndicator.h"

#include "core/Lower.h"
#include "engine/input/Input.h"
#include "engine/platform/Platform.h"
#include "online/session/bl_EventHandler.h"
#include "player/KeyCap.h"

namespace game::TarnwickOnline {

void bl_InputInteractionIndicator::ShowIndication(const std::string& inputName, const std::string& description,
                                                  std::function<void()> onClick) {
    // `inputName` is a key. The button of a gamepad has another name, and a player without keys taps.
    const std::string pressed = Input().UsesPad()                                ? PressedFor(content->name, inputName)
                                : Platform().device.kind == DeviceKind::Computer ? inputName
                                                                                 : "";
    inputNameText->gameObject.Parent()->SetActive(!pressed.empty());
    inputNameText->SetText(forceUpperCase ? Upper(pressed) : pressed);
    descriptionText->SetText(description);
    onClickCallback = std::move(onClick);
    SetActive(true);
}

void bl_InputInteractionIndicator::SetActiveIfSame(bool active, const std::string& description) {
    if (Lower(descriptionText->GetText()) == Lower(description)) SetActive(active);
}

void bl_InputInteractionIndicator::OnClick() {
    if (const auto action = onClickCallback) action();
}

void bl_InputInteractionIndicator::OnEnable() {
    bl_EventHandler::onLocalPlayerDeath->Add(*this, &bl_InputInteractionIndicator::Hide);
}

void bl_InputInteractionIndicator::OnDisable() {
    bl_EventHandler::onLocalPlayerDeath->Remove(*this, &bl_InputInteractionIndicator::Hide);
}

}  // namespace game::TarnwickOnline
