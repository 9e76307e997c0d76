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

// A line of text that the player types while the field is selected. Typed letters go in at the cursor, which the arrow
// keys, Home, End and a click move. The cursor is an object below the label, so it scrolls with the text.
class InputField : public Selectable, public HandlesSelect {
public:
    enum class Kind { Any, WholeNumber, Number, Password };

    Ref<engine::Text> label;        // shows the text
    Ref<engine::Text> placeholder;  // shown while there is no text
    Kind kind = Kind::Any;
    int characterLimit = 0;  // 0: no limit
    // The button of a window that asks for this text, or null. Enter presses it, and the field is selected as soon as
    // the window appears.
    Ref<Button> confirm;

    Event<std::string> OnValueChanged;  // whenever the text has changed
    Event<std::string> OnSubmit;        // the player pressed Enter
    Event<std::string> OnEndEdit;       // the player pressed Enter or Escape, or selected something else

    InputField() { pressedScale = 1; }

    const std::string& GetText() const { return text; }
    void SetText(std::string_view newText);
    void SetSilently(std::string_view newText);

    float CursorPlace() const;  // canvas units from the label's left edge
    // Returns the rectangle of the field that has the keyboard, in pixels from the lower left; empty if there is none.
    static Rect PlaceOfTyping();

    void OnSelect() override;
    void OnDeselect() override;
    void OnPointerDown(Pointer& pointer) override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    bool Set(std::string_view newText);
    void Replace(size_t from, size_t to, std::string_view with);  // `from` and `to` in bytes
    void Insert(std::string_view typed);
    void Edit(Key key);
    std::string Shown() const;
    std::vector<float> Places() const;  // places of the cursor: before each letter, and behind the last one
    void Show();

    std::string text;
    size_t cursor = 0;  // in bytes from the start of the text
    Ref<Image> mark;    // the blinking line at the cursor
    bool focused = false, appears = false;
    double focusedAt = 0;  // time from which the mark blinks
};

}  // namespace engine
