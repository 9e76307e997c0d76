#include "online/session/hud/bl_InputInteractionIndicator.h"

#include "core/Lower.h"
#include "online/session/bl_EventHandler.h"

namespace game::TarnwickOnline {

void bl_InputInteractionIndicator::ShowIndication(const std::string& inputName, const std::string& description,
                                                  std::function<void()> onClick) {
    inputNameText->SetText(forceUpperCase ? Upper(inputName) : inputName);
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
