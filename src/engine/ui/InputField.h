#pragma once

#include <string>

#include "engine/base/Event.h"
#include "engine/ui/Selectable.h"

namespace engine {

class Button;
class Text;

// A line that the player types into while it is selected.
class InputField : public Selectable, public HandlesSelect {
public:
    enum class Kind { Any, WholeNumber, Number, Password };

    Ref<engine::Text> label;        // shows the text
    Ref<engine::Text> placeholder;  // shown while there is none
    Kind kind = Kind::Any;
    int characterLimit = 0;  // 0: none
    // Of the window that asks for this text. Enter presses it, and one can type as soon as the window appears.
    Ref<Button> confirm;

    Event<std::string> OnValueChanged;  // at every letter
    Event<std::string> OnSubmit;        // Enter
    Event<std::string> OnEndEdit;       // Enter, or another control was selected

    InputField() { pressedScale = 1; }

    const std::string& GetText() const { return text; }
    void SetText(std::string_view newText);
    void SetSilently(std::string_view newText);

    void OnSelect() override;
    void OnDeselect() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    bool Set(std::string_view newText);
    void Show();

    std::string text;
    bool focused = false, appears = false;
    double focusedAt = 0;  // the caret blinks from here
};

}  // namespace engine
