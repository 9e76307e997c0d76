#include "scene/InputFieldAutoScroll.h"

#include "engine/ui/Text.h"

namespace game {

void InputFieldAutoScroll::Start() {
    if (!inputField) inputField = Ref<InputField>(GetComponent<InputField>());
    if (inputField) inputField->OnValueChanged.Add(*this, &InputFieldAutoScroll::Scroll);
}

void InputFieldAutoScroll::Scroll(const std::string&) {
    const Ref<Text> label = inputField->label;
    if (!label) return;
    CanvasRect& text = label->GetRect();
    const float overhang = label->PreferredSize(0).x - inputField->GetComponent<CanvasRect>()->Size().x;
    text.SetAnchoredPosition(overhang > 0 ? Vector2(-overhang, text.AnchoredPosition().y) : Vector2::Zero);
}

}  // namespace game
