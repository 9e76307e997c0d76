#include "engine/ui/InputField.h"

#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Utf8.h"
#include "engine/input/Input.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Font.h"
#include "engine/ui/Text.h"

namespace engine {

// Copied lines mostly bring their end along.
static std::string Pasted() {
    std::string line = OneLine(Platform().device.CopiedText());
    while (line.ends_with(' ')) line.pop_back();
    return line;
}

void InputField::SetText(std::string_view newText) {
    if (Set(newText)) OnValueChanged(text);
}

void InputField::SetSilently(std::string_view newText) { Set(newText); }

bool InputField::Set(std::string_view newText) {
    std::string accepted;
    int count = 0;
    for (size_t i = 0; i < newText.size(); ++i) {
        const char letter = newText[i];
        const bool continues = ContinuesLetter(letter);  // of the letter before
        const bool digit = letter >= '0' && letter <= '9';
        if (letter == '\n' || letter == '\r') continue;
        if ((kind == Kind::WholeNumber || kind == Kind::Number) && !digit && !(letter == '-' && accepted.empty()) &&
            !(kind == Kind::Number && letter == '.' && accepted.find('.') == accepted.npos))
            continue;
        if (!continues && characterLimit > 0 && count == characterLimit) break;
        if (!continues) ++count;
        accepted += letter;
    }
    if (accepted == text) return false;
    text = std::move(accepted);
    Show();
    return true;
}

void InputField::OnSelect() {
    if (!IsInteractable()) return;
    focused = true;
    focusedAt = Time().RealNow();
    Input().SetTyping(true);
    Show();
}

void InputField::OnDeselect() {
    if (!focused) return;
    focused = false;
    Input().SetTyping(false);
    Show();
    OnEndEdit(text);
}

void InputField::OnEnable() {
    Selectable::OnEnable();
    appears = bool(confirm);
    Show();
}

void InputField::OnDisable() {
    Selectable::OnDisable();
    if (focused) Canvases().Select(nullptr);
}

void InputField::Update() {
    if (appears && IsInteractable()) {
        appears = false;
        Canvases().Select(&gameObject);
    }
    if (!focused) return;
    for (const Typed& typed : Input().TypedKeys()) {
        if (!typed.text.empty()) {
            SetText(text + typed.text);
        } else if (typed.key == Key::V && typed.withControl) {
            SetText(text + Pasted());
        } else if (typed.key == Key::Backspace && !text.empty()) {
            size_t end = text.size() - 1;
            while (end > 0 && ContinuesLetter(text[end])) --end;
            SetText(std::string(text, 0, end));
        } else if (typed.key == Key::Enter || typed.key == Key::NumpadEnter) {
            OnSubmit(text);
            Canvases().Select(nullptr);
            if (confirm && confirm->IsInteractable()) confirm->OnClick();
            return;
        } else if (typed.key == Key::Escape) {
            Canvases().Select(nullptr);
            if (!confirm) return;
            // The key is for the window, too.
            Input().Press(Key::Escape);
            Input().Release(Key::Escape);
            return;
        }
    }
    Show();
}

void InputField::Show() {
    if (placeholder) placeholder->SetEnabled(text.empty() && !focused);
    if (!label) return;
    const bool caret = focused && std::fmod(Time().RealNow() - focusedAt, 1.0) < 0.5;
    label->SetText((kind == Kind::Password ? std::string(Letters(text).size(), '*') : text) + (caret ? "|" : ""));
}

}  // namespace engine
