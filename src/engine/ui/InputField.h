#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/input/Key.h"
#include "engine/ui/Selectable.h"

namespace engine {

class Button;
class Image;
class Text;

// A line that the player types into while it is selected. What he types goes in at the cursor, which the arrow keys,
// Home, End and a click move. It is an object below the label, which it moves with.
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

    float CursorPlace() const;  // from the label's left edge
    // The field that has the keyboard, on the screen, in pixels from the lower left; empty without one.
    static Rect PlaceOfTyping();

    void OnSelect() override;
    void OnDeselect() override;
    void OnPointerDown(Pointer& pointer) override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    bool Set(std::string_view newText);
    void Replace(size_t from, size_t to, std::string_view with);  // bytes
    void Insert(std::string_view typed);
    void Edit(Key key);
    std::string Shown() const;
    std::vector<float> Places() const;  // of the cursor before each letter and behind the last
    void Show();

    std::string text;
    size_t cursor = 0;  // in bytes
    Ref<Image> mark;    // where it stands
    bool focused = false, appears = false;
    double focusedAt = 0;  // the mark blinks from here
};

}  // namespace engine
