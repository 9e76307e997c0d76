#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Json.h"
#include "engine/input/Key.h"

namespace game::TarnwickOnline {

// The devices that have keys or buttons of their own.
enum class InputType : int16_t { Keyboard, Xbox, Playstation, Other };

// What the player presses for one thing that he can do: two keys, or axes of a gamepad in their places.
struct ButtonData {
    std::string KeyName;      // what the game asks for
    std::string Description;  // what the player reads; without it he cannot choose
    Key PrimaryKey = Key::None, AlternativeKey = Key::None;
    std::string PrimaryAxis, AlternativeAxis;
    bool PrimaryIsAxis = false, AlternativeIsAxis = false;
    float AxisValue = 1;  // just then an axis counts as pressed

    RECORD_FIELDS(KeyName, Description, PrimaryKey, AlternativeKey, PrimaryAxis, AlternativeAxis, PrimaryIsAxis,
                  AlternativeIsAxis, AxisValue)

    bool isButton() const;
    bool isButtonDown();  // an axis counts once, until it is let go
    bool isButtonUp();
    std::string GetInputName() const;

private:
    bool isAxisTrue(const std::string& axis) const;

    bool wasPressed = false;
    int64_t lastDownFrame = -1;
};

// All of them, for one kind of device. This is how the player's own choice is stored.
struct Mapped {
    std::vector<ButtonData> ButtonMap;

    RECORD_FIELDS(ButtonMap)
};
struct ButtonMapped {
    InputType inputType = InputType::Keyboard;
    Mapped mapped;
};

// Tells what the player presses for "Fire", "Jump", "GeneralChat" …: as the game comes, or as he has chosen it on this
// device.
class bl_InputData {
public:
    static bl_InputData& Instance();
    bl_InputData();

    std::vector<ButtonMapped> mappedOptions;  // for each kind of device
    ButtonMapped DefaultMapped;               // the one in use, as the game comes
    ButtonMapped mappedInstance;              // the same, as the player has it
    std::string inputVersion = "1.0.0";       // a new one leaves behind what was stored
    bool runWithButton = false;

    void Initialize();
    void ChangeMapped(size_t index);  // to another kind of device
    void SaveMappedInstance() const;
    void RevertMappedInstance() { Initialize(); }
    // Lets the controls on the screen follow the player's keys, until others are told.
    void TellDevices() const;

    bool GetButton(std::string_view name) const;  // held
    bool GetButtonDown(std::string_view name);
    bool GetButtonUp(std::string_view name);
    std::string GetButtonName(std::string_view name) const;  // "None" for an unknown one

private:
    std::string MappedBindingKey() const;
    const ButtonData* Find(std::string_view name) const;
    ButtonData* Find(std::string_view name);
};

}  // namespace game::TarnwickOnline
