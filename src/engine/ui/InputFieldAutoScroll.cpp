#include "engine/ui/InputFieldAutoScroll.h"

#include <algorithm>

#include "engine/ui/Text.h"

namespace engine {

void InputFieldAutoScroll::Start() {
    if (!inputField) inputField = Ref<InputField>(GetComponent<InputField>());
    if (!inputField || !inputField->label) return;
    inputField->OnValueChanged.Add(*this, [this](const std::string&) { Scroll(); });
    Scroll();
}

void InputFieldAutoScroll::Scroll() {
    constexpr float cursor = 10;  // units behind the text
    CanvasRect& text = inputField->label->GetRect();
    const float overhang = inputField->label->PreferredSize(0).x + cursor - text.Size().x;
    text.SetAnchoredPosition({-std::max(0.0f, overhang), text.AnchoredPosition().y});
}

}  // namespace engine
