#include "online/session/keys/bl_InputUI.h"

#include <algorithm>
#include <utility>

#include "core/Format.h"
#include "engine/input/Presses.h"

namespace game::TarnwickOnline {

namespace {

constexpr std::pair<const char*, const char*> padAxes[] = {
    {"RT", "rightTrigger"}, {"LT", "leftTrigger"}, {"DPV", "dpad/y"}, {"DPH", "dpad/x"}};

// Uses of keys that no row shows. A key that the player gives to another action loses this use.
constexpr std::pair<Key, const char*> otherUses[] = {
    {Key::MouseRight, "Grab and aim"},
    {Key::Digit1, "Take your weapon"},
    {Key::Digit2, "Take the gravity gun"},
    {Key::Digit3, "Take the tool gun"},
    {Key::Digit4, "Take another tool"},
    {Key::Digit5, "Take another tool"},
    {Key::Digit6, "Take another tool"},
    {Key::Digit7, "First spell"},
    {Key::Digit8, "Second spell"},
    {Key::Digit9, "Third spell"},
    {Key::Digit0, "Choose a colour"},
    {Key::Minus, "More rounds"},
    {Key::Backquote, "Your skin's power"},
    {Key::B, "Free camera"},
    {Key::C, "Open the chat"},
    {Key::F, "Get in"},
    {Key::G, "Get out"},
    {Key::I, "Rocket settings"},
    {Key::J, "A police car's light"},
    {Key::K, "A car's explosives"},
    {Key::L, "Change your house"},
    {Key::M, "Hide the controls"},
    {Key::N, "Slow motion"},
    {Key::O, "Settings"},
    {Key::P, "Binoculars"},
    {Key::Q, "Open the catalogue"},
    {Key::R, "Turn a part"},
    {Key::U, "Start rockets"},
    {Key::X, "Kick"},
    {Key::Y, "Start the train"},
    {Key::Z, "Special attack"},
    {Key::Enter, "Say yes"},
    {Key::Backspace, "Erase a letter"},
    {Key::Tab, "Free the pointer"},
    {Key::UpArrow, "Turn what you hold"},
    {Key::DownArrow, "Turn what you hold"},
    {Key::LeftArrow, "Turn what you hold"},
    {Key::RightArrow, "Turn what you hold"},
    {Key::LeftAlt, "Freeze what you hold"},
    {Key::F1, "Say yes to an offer"},
    {Key::F2, "Say no to an offer"},
    {Key::F3, "Change your profession"},
    {Key::F4, "Leaderboard"},
    {Key::F5, "Saved maps"},
    {Key::F6, "Shop"},
    {Key::F7, "Daily rewards"},
    {Key::F8, "Stop job offers"},
};

std::vector<ButtonData>& Buttons() { return bl_InputData::Instance().mappedInstance.mapped.ButtonMap; }

}  // namespace

void bl_InputUI::BuildRows() {
    rows.Clear();
    rows.PoolList = false;
    for (size_t i = 0; i < Buttons().size(); ++i) {
        if (Buttons()[i].Description.empty()) continue;
        auto& row = rows.InstatiateAndGet<bl_InputBindingUI>();
        row.index = i;
        row.Show();
    }
    StopWaiting();
    ShowButtons(false);
}

void bl_InputUI::Edit(bl_InputBindingUI& row, bool alternative) {
    StopWaiting();
    edited = row;
    editsAlternative = alternative;
    row.Show(!alternative, alternative);
    Input().SetTyping(true, false);  // the key must do nothing else
    if (waiting) waiting->SetActive(true);
}

void bl_InputUI::StopWaiting() {
    if (!edited) return;
    edited->Show();
    edited = nullptr;
    Input().SetTyping(false);
    if (waiting) waiting->SetActive(false);
}

// The window closes when the player dies, even while it asks something. New keys are then kept, like all other
// settings.
void bl_InputUI::OnDisable() {
    StopWaiting();
    if (applyButton && applyButton->ActiveSelf()) Apply();
    if (confirmation && confirmation->content) confirmation->content->SetActive(false);
}

static Key PressedKey() {
    for (const Typed& typed : Input().TypedKeys())
        if (typed.key != Key::None) return typed.key;
    return Input().FirstPressed();
}

void bl_InputUI::Update() {
    if (!edited || confirmation->content->ActiveSelf()) return;
    const Key key = PressedKey();
    if (key == Key::Escape || key == Key::PadBack) return StopWaiting();
    if (key == Key::PadB) return;  // on a gamepad this goes back: Escape follows
    if (key != Key::None) return Take(key, "");
    for (const auto& [axis, control] : padAxes)
        for (const InputDevice* pad : Input().Gamepads())
            if (Presses::Current().PushedOn(*pad).Read(control).x != 0) return Take(Key::None, axis);
}

std::string_view bl_InputUI::OtherUse(Key key) {
    const auto* use = std::ranges::find(otherUses, key, &std::pair<Key, const char*>::first);
    return use == std::end(otherUses) ? "" : use->second;
}

// Gives the key to the row that is edited. If the key already does something else, the player is asked first.
void bl_InputUI::Take(Key key, const std::string& axis) {
    const auto has = [key](const ButtonData& button) {
        return key != Key::None && (button.PrimaryKey == key || button.AlternativeKey == key);
    };
    const auto& buttons = Buttons();
    size_t from = edited->index;
    for (size_t i = buttons.size(); i-- > 0;)
        if (i != edited->index && has(buttons[i])) from = i;
    std::string_view use;
    if (from != edited->index)
        use = buttons[from].Description.empty() ? buttons[from].KeyName : buttons[from].Description;
    else if (!has(buttons[from]))
        use = OtherUse(key);
    if (use.empty()) return Accept(key, axis, from);
    Input().SetTyping(false);  // the player may answer with keys, too
    confirmation->AskConfirmation(
        Format("The key <b>{0}</b> is already used for <b>{1}</b>, you want to change it anyway?",
               bl_InputBindingUI::NameOfKey(key), use),
        [this, key, from] { Accept(key, "", from); }, [this] { StopWaiting(); });
}

void bl_InputUI::Accept(Key key, const std::string& axis, size_t from) {
    if (!edited) return;
    auto& buttons = Buttons();
    if (from != edited->index) {
        if (buttons[from].PrimaryKey == key) buttons[from].PrimaryKey = Key::None;
        if (buttons[from].AlternativeKey == key) buttons[from].AlternativeKey = Key::None;
    }
    ButtonData& button = buttons[edited->index];
    (editsAlternative ? button.AlternativeKey : button.PrimaryKey) = key;
    (editsAlternative ? button.AlternativeAxis : button.PrimaryAxis) = axis;
    (editsAlternative ? button.AlternativeIsAxis : button.PrimaryIsAxis) = !axis.empty();
    StopWaiting();
    for (bl_InputBindingUI* row : GetComponentsInChildren<bl_InputBindingUI>()) row->Show();
    ShowButtons(true);
    bl_InputData::Instance().TellDevices();
}

void bl_InputUI::ShowButtons(bool on) {
    applyButton->SetActive(on);
    revertButton->SetActive(on);
}

void bl_InputUI::Apply() {
    bl_InputData::Instance().SaveMappedInstance();
    ShowButtons(false);
}

void bl_InputUI::Revert() {
    bl_InputData::Instance().RevertMappedInstance();
    bl_InputData::Instance().TellDevices();
    BuildRows();
}

void bl_InputUI::ChangeDevice(int index) {
    bl_InputData::Instance().ChangeMapped(size_t(index));
    bl_InputData::Instance().TellDevices();
    BuildRows();
}

// --- A row ---

void bl_InputBindingUI::Start() {
    const auto edit = [this](bool alternative) { GetComponentInParent<bl_InputUI>()->Edit(*this, alternative); };
    if (PrimaryButton) PrimaryButton->OnClick.Add(*this, [edit] { edit(false); });
    if (AlternativeButton) AlternativeButton->OnClick.Add(*this, [edit] { edit(true); });
}

std::string bl_InputBindingUI::NameOfKey(Key key) {
    switch (key) {
        case Key::None: return "None";
        case Key::MouseLeft: return "Left Mouse";
        case Key::MouseRight: return "Right Mouse";
        case Key::MouseMiddle: return "Middle Mouse";
        default: break;
    }
    std::string spaced;
    for (const char letter : KeyLabel(key)) {
        if (!spaced.empty() && letter >= 'A' && letter <= 'Z') spaced += ' ';
        spaced += letter;
    }
    return spaced;
}

void bl_InputBindingUI::Show(bool waitsForPrimary, bool waitsForAlternative) {
    const ButtonData& button = Buttons().at(index);
    Description->SetText(button.Description);
    const auto write = [](Text& text, bool waits, bool isAxis, const std::string& axis, Key key) {
        text.SetText(waits ? "…" : isAxis ? axis : NameOfKey(key));
    };
    write(*PrimaryText, waitsForPrimary, button.PrimaryIsAxis, button.PrimaryAxis, button.PrimaryKey);
    write(*AlternativeText, waitsForAlternative, button.AlternativeIsAxis, button.AlternativeAxis,
          button.AlternativeKey);
}

}  // namespace game::TarnwickOnline
