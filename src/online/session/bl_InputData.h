#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Json.h"
#include "engine/input/Key.h"

namespace game::TarnwickOnline {

// Kinds of devices that have keys or buttons of their own.
enum class InputType : int16_t { Keyboard, Xbox, Playstation, Other };

// Keys that the player presses for one action: two keys, or axes of a gamepad in their places.
struct ButtonData {
    std::string KeyName;      // name by which the game asks for the action
    std::string Description;  // name shown to the player; empty: he cannot change the keys
    Key PrimaryKey = Key::None, AlternativeKey = Key::None;
    std::string PrimaryAxis, AlternativeAxis;
    bool PrimaryIsAxis = false, AlternativeIsAxis = false;
    float AxisValue = 1;  // an axis counts as pressed at exactly this value

    RECORD_FIELDS(KeyName, Description, PrimaryKey, AlternativeKey, PrimaryAxis, AlternativeAxis, PrimaryIsAxis,
                  AlternativeIsAxis, AxisValue)

    bool isButton() const;
    bool isButtonDown();  // an axis counts once, until it is released
    bool isButtonUp();
    std::string GetInputName() const;

private:
    bool isAxisTrue(const std::string& axis) const;

    bool wasPressed = false;
    int64_t lastDownFrame = -1;
};

// All actions, for one kind of device. The player's own choice is stored like this.
struct Mapped {
    std::vector<ButtonData> ButtonMap;

    RECORD_FIELDS(ButtonMap)
};
struct ButtonMapped {
    InputType inputType = InputType::Keyboard;
    Mapped mapped;
};

// Tells whether the player presses the keys for "Fire", "Jump", "GeneralChat" and so on: those that come with the game,
// or those that he has chosen on this device.
class bl_InputData {
public:
    static bl_InputData& Instance();
    bl_InputData();

    std::vector<ButtonMapped> mappedOptions;  // for each kind of device
    ButtonMapped DefaultMapped;               // keys of the present device as they come with the game
    ButtonMapped mappedInstance;              // the keys with the player's changes
    std::string inputVersion = "1.0.0";       // a new version ignores what was stored before
    bool runWithButton = false;

    void Initialize();
    void ChangeMapped(size_t index);  // takes the keys of another kind of device
    void SaveMappedInstance() const;
    void RevertMappedInstance() { Initialize(); }
    // Lets the controls on the screen follow the player's keys, until OwnKeys gets other ones.
    void TellDevices() const;

    bool GetButton(std::string_view name) const;  // whether a key for this action is held
    bool GetButtonDown(std::string_view name);
    bool GetButtonUp(std::string_view name);
    std::string GetButtonName(std::string_view name) const;  // "None" for an unknown name

private:
    std::string MappedBindingKey() const;
    const ButtonData* Find(std::string_view name) const;
    ButtonData* Find(std::string_view name);
};

}  // namespace game::TarnwickOnline
