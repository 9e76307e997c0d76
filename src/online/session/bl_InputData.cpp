#include "online/session/bl_InputData.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/input/OwnKeys.h"

namespace game::TarnwickOnline {

// --- One binding ---

bool ButtonData::isAxisTrue(const std::string& axis) const { return !axis.empty() && Input().Axis(axis) == AxisValue; }

bool ButtonData::isButton() const {
    return (PrimaryIsAxis ? isAxisTrue(PrimaryAxis) : Input().Held(PrimaryKey)) ||
           (AlternativeIsAxis ? isAxisTrue(AlternativeAxis) : Input().Held(AlternativeKey));
}

bool ButtonData::isButtonDown() {
    if ((!PrimaryIsAxis && Input().Pressed(PrimaryKey)) || (!AlternativeIsAxis && Input().Pressed(AlternativeKey)))
        return true;
    const bool pushed =
        (PrimaryIsAxis && isAxisTrue(PrimaryAxis)) || (AlternativeIsAxis && isAxisTrue(AlternativeAxis));
    const bool isNew = pushed && (!wasPressed || lastDownFrame == Time().Frame());
    wasPressed = pushed;
    if (isNew) lastDownFrame = Time().Frame();
    return isNew;
}

bool ButtonData::isButtonUp() {
    if ((!PrimaryIsAxis && Input().Released(PrimaryKey)) || (!AlternativeIsAxis && Input().Released(AlternativeKey)))
        return true;
    const bool pushed =
        (PrimaryIsAxis && isAxisTrue(PrimaryAxis)) || (AlternativeIsAxis && isAxisTrue(AlternativeAxis));
    return !pushed && std::exchange(wasPressed, false);
}

std::string ButtonData::GetInputName() const { return PrimaryIsAxis ? PrimaryAxis : KeyLabel(PrimaryKey); }

// --- All of them ---

bl_InputData& bl_InputData::Instance() {
    static Static<bl_InputData> data;
    return *data;
}

bl_InputData::bl_InputData() {
    const auto key = [](const char* name, const char* description, Key primary, Key alternative = Key::None) {
        ButtonData button;
        button.KeyName = name;
        button.Description = description;
        button.PrimaryKey = primary;
        button.AlternativeKey = alternative;
        return button;
    };
    ButtonMapped keyboard;
    keyboard.mapped.ButtonMap = {key("Forward", "Walk forward", Key::W),
                                 key("Backward", "Walk back", Key::S),
                                 key("Left", "Walk left", Key::A),
                                 key("Right", "Walk right", Key::D),
                                 key("Run", "", Key::LeftShift),  // cannot be changed, as players always run
                                 key("Jump", "Jump", Key::Space),
                                 key("Fire", "Fire", Key::MouseLeft),
                                 key("Interact", "Use what is there", Key::E),
                                 key("GeneralChat", "Write to all", Key::T),
                                 key("TeamChat", "Write to your team", Key::H),
                                 key("VoiceTalk", "Voice on and off", Key::V)};
    ButtonMapped pad = keyboard;
    pad.inputType = InputType::Xbox;
    for (ButtonData& button : pad.mapped.ButtonMap) {
        if (button.KeyName != "Fire") continue;
        button.AlternativeIsAxis = true;
        button.AlternativeAxis = "RT";
    }
    mappedOptions = {keyboard, pad};
    DefaultMapped = keyboard;
    Initialize();
}

std::string bl_InputData::MappedBindingKey() const {
    return "zarvek.input.bindings." + std::to_string(int(DefaultMapped.inputType)) + "." + inputVersion;
}

void bl_InputData::Initialize() {
    mappedInstance = DefaultMapped;
    const auto stored = PlainJson::Read<Mapped>(Preferences().GetText(MappedBindingKey()));
    if (stored && !stored->ButtonMap.empty()) mappedInstance.mapped = *stored;
}

void bl_InputData::ChangeMapped(size_t index) {
    if (index >= mappedOptions.size()) return;
    DefaultMapped = mappedOptions[index];
    Initialize();
}

void bl_InputData::SaveMappedInstance() const {
    Preferences().SetText(MappedBindingKey(), PlainJson::Write(mappedInstance.mapped));
}

// A key that the player has given to an action does only that.
void bl_InputData::TellDevices() const {
    OwnKeys::Map own;
    for (const ButtonData& button : mappedInstance.mapped.ButtonMap)
        for (const Key key : {button.PrimaryKey, button.AlternativeKey})
            if (key != Key::None) own[key];
    for (const ButtonData& usual : DefaultMapped.mapped.ButtonMap) {
        std::vector<Key>& keys = own[usual.PrimaryKey];
        const ButtonData* button = Find(usual.KeyName);
        if (!button) continue;
        for (const Key key : {button->PrimaryKey, button->AlternativeKey})
            if (key != Key::None) keys.push_back(key);
    }
    OwnKeys::Choose(std::move(own));
}

const ButtonData* bl_InputData::Find(std::string_view name) const {
    const auto& buttons = mappedInstance.mapped.ButtonMap;
    const auto found = std::ranges::find(buttons, name, &ButtonData::KeyName);
    if (found != buttons.end()) return &*found;
    Log::Info("Key <color=yellow>" + std::string(name) + "</color> has not been mapped in the InputManager.");
    return nullptr;
}

ButtonData* bl_InputData::Find(std::string_view name) {
    return const_cast<ButtonData*>(std::as_const(*this).Find(name));
}

bool bl_InputData::GetButton(std::string_view name) const {
    const ButtonData* button = Find(name);
    return button && button->isButton();
}

bool bl_InputData::GetButtonDown(std::string_view name) {
    ButtonData* button = Find(name);
    return button && button->isButtonDown();
}

bool bl_InputData::GetButtonUp(std::string_view name) {
    ButtonData* button = Find(name);
    return button && button->isButtonUp();
}

std::string bl_InputData::GetButtonName(std::string_view name) const {
    const ButtonData* button = Find(name);
    return button ? button->GetInputName() : "None";
}

}  // namespace game::TarnwickOnline
