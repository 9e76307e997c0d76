#include "engine/ui/InputField.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Utf8.h"
#include "engine/input/Input.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Font.h"
#include "engine/ui/Image.h"
#include "engine/ui/LetterOrder.h"
#include "engine/ui/Text.h"

namespace engine {

namespace {

// Returns the text that the player has copied elsewhere, as one line. Copied lines mostly end with a line break, which
// would become a blank.
std::string Pasted() {
    std::string line = OneLine(Platform().device.CopiedText());
    while (line.ends_with(' ')) line.pop_back();
    return line;
}

bool IsForField(char32_t letter, InputField::Kind kind) {
    if (kind == InputField::Kind::WholeNumber || kind == InputField::Kind::Number)
        return letter == '-' || letter == '.' || (letter >= '0' && letter <= '9');
    const bool isControl = letter < ' ' || (letter >= 0x7f && letter <= 0x9f);
    return !isControl && !TurnsDirection(letter);
}

// A place in a text where the cursor may stand. There is none between a letter and its accents.
struct CursorStop {
    size_t byte = 0, letter = 0;
};
std::vector<CursorStop> StopsIn(std::string_view text) {
    const std::vector<char32_t> letters = Letters(text);
    std::vector<CursorStop> stops(1);
    for (CursorStop at; at.letter < letters.size(); stops.push_back(at))
        for (const size_t end = EndOfSign(letters, at.letter); at.letter < end; ++at.letter) NextLetter(text, at.byte);
    return stops;
}

}  // namespace

void InputField::SetText(std::string_view newText) {
    if (Set(newText)) OnValueChanged(text);
}

void InputField::SetSilently(std::string_view newText) { Set(newText); }

bool InputField::Set(std::string_view newText) {
    std::string accepted;
    int count = 0;
    for (size_t i = 0; i < newText.size(); ++i) {
        const char letter = newText[i];
        const bool continues = ContinuesLetter(letter);  // this byte belongs to the letter before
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
    cursor = text.size();
    Show();
    return true;
}

void InputField::Replace(size_t from, size_t to, std::string_view with) {
    const size_t behind = text.size() - to;
    if (!Set(text.substr(0, from).append(with).append(text, to))) return;
    cursor = text.size() - std::min(behind, text.size());
    OnValueChanged(text);
}

// If the text would become too long, the end of what was typed is left out, not the text behind the cursor.
void InputField::Insert(std::string_view typed) {
    std::vector<char32_t> letters = Letters(typed);
    std::erase_if(letters, [this](char32_t letter) { return !IsForField(letter, kind); });
    if (characterLimit > 0) {
        const size_t most = size_t(characterLimit), there = Letters(text).size();
        letters.resize(std::min(letters.size(), most - std::min(most, there)));
    }
    std::string fitting;
    for (const char32_t letter : letters) AppendLetter(fitting, letter);
    Replace(cursor, cursor, fitting);
}

void InputField::Edit(Key key) {
    const std::vector<CursorStop> stops = StopsIn(text);
    const auto here = std::ranges::lower_bound(stops, cursor, {}, &CursorStop::byte);
    const size_t before = here == stops.begin() ? 0 : std::prev(here)->byte;
    const size_t behind = std::next(here) == stops.end() ? text.size() : std::next(here)->byte;
    const std::vector<float> places = Places();
    const bool runsBack = places.front() > places.back();
    switch (key) {
        case Key::Backspace: Replace(before, cursor, ""); break;
        case Key::Delete: Replace(cursor, behind, ""); break;
        case Key::LeftArrow: cursor = runsBack ? behind : before; break;
        case Key::RightArrow: cursor = runsBack ? before : behind; break;
        case Key::Home: cursor = 0; break;
        case Key::End: cursor = text.size(); break;
        default: return;
    }
    focusedAt = Time().RealNow();
}

void InputField::OnSelect() {
    if (!IsInteractable()) return;
    focused = true;
    focusedAt = Time().RealNow();
    cursor = text.size();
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

void InputField::OnPointerDown(Pointer& pointer) {
    Selectable::OnPointerDown(pointer);
    if (!focused || !label) return;
    const CanvasRect& rect = label->GetRect();
    const float at = rect.ScreenToLocal(pointer.position).x - rect.LocalRect().x;
    const std::vector<float> places = Places();
    const std::vector<CursorStop> stops = StopsIn(text);
    const auto away = [&](const CursorStop& stop) { return std::abs(places[stop.letter] - at); };
    cursor = std::ranges::min_element(stops, {}, away)->byte;
    focusedAt = Time().RealNow();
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
            Insert(typed.text);
        } else if (typed.key == Key::V && typed.withControl) {
            Insert(Pasted());
        } else if (typed.key == Key::Enter || typed.key == Key::NumpadEnter) {
            OnSubmit(text);
            Canvases().Select(nullptr);
            if (confirm && confirm->IsInteractable()) confirm->OnClick();
            return;
        } else if (typed.key == Key::Escape) {
            Canvases().Select(nullptr);
            if (!confirm) return;
            Input().GoBack();  // Escape also closes the window that asks for the text
            return;
        } else {
            Edit(typed.key);
        }
    }
    Show();
}

// --- What the field shows ---

std::string InputField::Shown() const { return kind == Kind::Password ? std::string(Letters(text).size(), '*') : text; }

std::vector<float> InputField::Places() const {
    if (!label) return std::vector<float>(Letters(text).size() + 1);
    return CursorPlaces(Shown(), label->Style(), label->GetRect().Size().x);
}

float InputField::CursorPlace() const { return Places()[Letters(std::string_view(text).substr(0, cursor)).size()]; }

Rect InputField::PlaceOfTyping() {
    const GameObject* selected = Canvases().Selected();
    const auto* field = selected ? selected->GetComponent<InputField>() : nullptr;
    const auto* rect = field && field->focused ? field->GetComponent<CanvasRect>() : nullptr;
    if (!rect) return {};
    Vector3 corners[4];
    rect->GetWorldCorners(corners);
    return {corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
}

void InputField::Show() {
    if (placeholder) placeholder->SetEnabled(text.empty() && !focused);
    if (!label) return;
    label->SetText(InOwnDirection(Shown()));
    if (focused && !mark) {
        mark = CreateCanvasObject("Cursor", &label->transform).AddComponent<Image>();
        mark->isTarget = false;
    }
    if (!mark) return;
    mark->SetEnabled(focused && std::fmod(Time().RealNow() - focusedAt, 1.0) < 0.5);
    if (!mark->Enabled()) return;
    const TextStyle& style = label->Style();
    constexpr float width = 2;
    mark->color = label->color;
    mark->GetRect().Pin({0, style.alignment.y}, {std::max(0.0f, CursorPlace() - width / 2), 0},
                        {width, style.size * 1.2f});
}

}  // namespace engine
