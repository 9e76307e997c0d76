#include "engine/ui/InputFieldAutoScroll.h"

#include <algorithm>

#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Text.h"

namespace engine {

void InputFieldAutoScroll::Start() {
    if (!inputField) inputField = Ref<InputField>(GetComponent<InputField>());
    if (!inputField || !inputField->label) return;
    inputField->OnValueChanged.Add(*this, [this](const std::string&) { Scroll(); });
    Scroll();
}

void InputFieldAutoScroll::Update() {
    if (inputField && inputField->label && Canvases().Selected() == &inputField->gameObject) Scroll();
}

void InputFieldAutoScroll::Scroll() {
    constexpr float behind = 10;  // canvas units, to show a cursor behind the last letter
    CanvasRect& text = inputField->label->GetRect();
    const float shown = text.Size().x, cursor = inputField->CursorPlace();
    const float most = std::max(0.0f, inputField->label->PreferredSize(0).x + behind - shown);
    const float scrolled = std::max(std::min(-text.AnchoredPosition().x, cursor), cursor + behind - shown);
    text.SetAnchoredPosition({-std::clamp(scrolled, 0.0f, most), text.AnchoredPosition().y});
}

}  // namespace engine
