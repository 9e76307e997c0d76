#pragma once

#include "engine/input/Key.h"
#include "online/building/GameInputHandler.h"

// Further ways to control BuildingPlacer. Nothing in the game calls their methods; scenes may.
namespace game::BrevaltCOnline {

// Controls the placer with keyboard and mouse.
class StandaloneInputHandler : public BaseInputHandler {
public:
    struct InputSettings {
        bool m_BlockWhenCursorOverUI = false;
        bool m_CanRotateBuildingPart = true;  // true: with the mouse wheel; false: with m_RotateActionKey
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
    int m_SelectionIndex = 0;  // index in the manager's list of templates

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

// Has the methods for buttons on the screen.
class AndroidInputHandler : public BaseInputHandler {
public:
    void HandleBuildModes() const;  // places, removes or edits, as the current mode says
    void RotatePreview() const;
    void CancelBuildMode() const;
};

}  // namespace game::BrevaltCOnline
