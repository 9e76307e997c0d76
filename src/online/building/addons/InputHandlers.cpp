/*
 * Turns key, wheel and button input into calls on the BuildingPlacer. The keyboard and mouse
 * methods each serve one build mode and poll the input, so they are meant to run once a frame
 * while their mode is on. The on-screen methods poll nothing and act once for each call. Both
 * sides leave a mode by changing it to NONE.
 */
#include "online/building/addons/InputHandlers.h"

#include "engine/input/Input.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"

namespace game::BrevaltCOnline {

using BuildMode = BuildingPlacer::BuildMode;

// Uses the placer unchecked, so callers test Placer() first.
void StandaloneInputHandler::Cancel() { Placer()->ChangeBuildMode(BuildMode::NONE, true); }

bool StandaloneInputHandler::Validated() const { return Input().Pressed(m_InputSettings.m_ValidateActionKey); }

void StandaloneInputHandler::CancelOnKey() {
    if (Input().Pressed(m_InputSettings.m_CancelActionKey)) Cancel();
}

void StandaloneInputHandler::HandlePlacingMode() {
    if (!Placer()) return;
    // The key is tested first, so a part is placed only on a press, and the mode is reset only if
    // placing succeeded.
    if (Validated() && Placer()->PlacingBuildingPart()) {
        const bool wasEdited = Placer()->LastBuildMode() == BuildMode::EDIT;
        if (m_InputSettings.m_ResetModeAfterPlacing || (m_InputSettings.m_ResetModeAfterEditing && wasEdited)) Cancel();
    }
    if (m_InputSettings.m_CanRotateBuildingPart) {
        const float wheel = Input().Axis("Mouse ScrollWheel");
        // Wheel down turns the preview the same way as the rotate key does.
        if (wheel != 0) Placer()->RotatePreview(wheel < 0);
    } else if (Input().Pressed(m_InputSettings.m_RotateActionKey)) {
        Placer()->RotatePreview(true);
    }
    CancelOnKey();
}

void StandaloneInputHandler::HandleDestroyMode() {
    if (!Placer()) return;
    if (Validated() && Placer()->DestroyBuildingPart() && m_InputSettings.m_ResetModeAfterDestroying) Cancel();
    CancelOnKey();
}

void StandaloneInputHandler::HandleEditingMode() {
    if (!Placer()) return;
    if (Validated()) Placer()->EditingBuildingPart();
    CancelOnKey();
}

void StandaloneInputHandler::HandleBuildingPartSelection() {
    const auto manager = BuildingManager::Instance();
    const float wheel = Input().Axis("Mouse ScrollWheel");
    if (!Placer() || !manager || !m_InputSettings.m_CanSelectBuildingPart || wheel == 0) return;
    const int count = int(manager->m_BuildingPartReferences.size());
    if (count == 0) return;
    // Adding count - 1 steps back without a negative remainder: with 3 templates, index 0 goes to
    // (0 + 2) % 3 = 2.
    m_SelectionIndex = (m_SelectionIndex + (wheel > 0 ? 1 : count - 1)) % count;
    Placer()->SelectBuildingPart(manager->m_BuildingPartReferences[m_SelectionIndex].Get());
}

void AndroidInputHandler::HandleBuildModes() const {
    const auto placer = BuildingPlacer::Instance();
    if (!placer) return;
    switch (placer->GetBuildMode()) {
        case BuildMode::PLACE: placer->PlacingBuildingPart(); return;
        case BuildMode::DESTROY: placer->DestroyBuildingPart(); return;
        case BuildMode::EDIT: placer->EditingBuildingPart(); return;
        case BuildMode::NONE: return;
    }
}

void AndroidInputHandler::RotatePreview() const {
    // Turns the opposite way to the keyboard handler's rotate key.
    if (const auto placer = BuildingPlacer::Instance()) placer->RotatePreview(false);
}

void AndroidInputHandler::CancelBuildMode() const {
    if (const auto placer = BuildingPlacer::Instance()) placer->ChangeBuildMode(BuildMode::NONE, true);
}

}  // namespace game::BrevaltCOnline
