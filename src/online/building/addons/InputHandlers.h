#pragma once

#include "engine/input/Key.h"
#include "online/building/GameInputHandler.h"

// Further ways to drive the placer. Nothing in the game asks them to; scenes may.
namespace game::BrevaltCOnline {

// Keyboard and mouse.
class StandaloneInputHandler : public BaseInputHandler {
public:
    struct InputSettings {
        bool m_BlockWhenCursorOverUI = false;
        bool m_CanRotateBuildingPart = true;  // with the wheel, else with the key
        Key m_RotateActionKey = Key::R;
        bool m_CanSelectBuildingPart = true;
        Key m_ValidateActionKey = Key::MouseLeft, m_CancelActionKey = Key::MouseRight;
        bool m_UsePlacingModeShortcut = true;
        Key m_PlacingModeKey = Key::E;
        bool m_ResetModeAfterPlacing = false;
        bool m_UseEditingModeShortcut = true;
        Key m_EditingModeKey = Key::T;
        bool m_ResetModeAfterEditing = false;
        bool m_UseDestroyingModeShortcut = true;
        Key m_DestroyingModeKey = Key::R;
        bool m_ResetModeAfterDestroying = false;
    };
    InputSettings m_InputSettings;
    int m_SelectionIndex = 0;  // in the manager's list

    void HandlePlacingMode();
    void HandleDestroyMode();
    void HandleEditingMode();
    void HandleBuildingPartSelection();

private:
    void Cancel();
    bool Validated() const;
    void CancelOnKey();
};

class GamepadInputHandler : public StandaloneInputHandler {};

// For buttons on the screen.
class AndroidInputHandler : public BaseInputHandler {
public:
    void HandleBuildModes() const;  // does what the mode is for
    void RotatePreview() const;
    void CancelBuildMode() const;
};

}  // namespace game::BrevaltCOnline
