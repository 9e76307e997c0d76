#include "online/building/GameInputHandler.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/data/Resources.h"
#include "modes/ModeRules.h"
#include "online/building/BuildingPart.h"
#include "online/session/Authority.h"
#include "online/session/NetPlayer.h"

namespace game {

using BrevaltCOnline::BuildingPart;
using BrevaltCOnline::BuildingPlacer;

BuildingPlacer* BrevaltCOnline::BaseInputHandler::Placer() {
    if (!m_Placer && NetPlayer::Instance())
        m_Placer = NetPlayer::Instance()->GetComponentInChildren<BuildingPlacer>(true);
    return m_Placer.Get();
}

bool GameInputHandler::IsOwn() const { return MovesHere(gameObject); }

void GameInputHandler::Wake() { m_InputAction = std::make_shared<BrevaltCOnline::InputActions>(); }

void GameInputHandler::OnEnable() {
    if (IsOwn()) m_InputAction->Building.Enable();
}

void GameInputHandler::OnDisable() { m_InputAction->Building.Disable(); }

void GameInputHandler::Start() { ChangeBuildingMode(BuildMode::NONE); }

GameInputHandler::BuildMode GameInputHandler::GetBuildMode() {
    return Placer() ? Placer()->GetBuildMode() : BuildMode::NONE;
}

void GameInputHandler::ChangeBuildingMode(BuildMode mode) {
    if (IsOwn() && Placer()) Placer()->ChangeBuildMode(mode, true);
}

void GameInputHandler::ChangePart(const std::string& construction) {
    const auto original =
        Resources().Load<GameObject>(std::string("Network/") + BuildingPart::TemplateFolder + construction);
    if (!original || !Placer()) return;
    Log::Info("ppp: " + original->name);
    Placer()->SelectBuildingPart(original->GetComponent<BuildingPart>());
}

bool GameInputHandler::TryPassSoccerPlacementRules() {
    const BuildingPart* ghost = Placer() ? Placer()->GetCurrentPreview() : nullptr;
    return !ghost || ModeRules::Current().TryToPlace(ghost->transform.Position());
}

void GameInputHandler::PlacePart() {
    if (!Placer() || !TryPassSoccerPlacementRules() || !Placer()->PlacingBuildingPart()) return;
    m_LastActionTime = Time().Now();
    const bool wasEdited = Placer()->LastBuildMode() == BuildMode::EDIT;
    if (m_InputSettings.m_ResetModeAfterPlacing || (m_InputSettings.m_ResetModeAfterEditing && wasEdited))
        ChangeBuildingMode(BuildMode::NONE);
}

void GameInputHandler::HandleDestroyMode() {
    if (!Placer()) return;
    if (m_InputAction->Building.Validate.Triggered() && Placer()->DestroyBuildingPart()) {
        m_LastActionTime = Time().Now();
        if (m_InputSettings.m_ResetModeAfterDestroying) ChangeBuildingMode(BuildMode::NONE);
    }
    if (m_InputAction->Building.Cancel.Triggered()) ChangeBuildingMode(BuildMode::NONE);
}

void GameInputHandler::HandleEditingMode() {
    if (!Placer()) return;
    if (m_InputAction->Building.Validate.Triggered()) Placer()->EditingBuildingPart();
    if (m_InputAction->Building.Cancel.Triggered()) ChangeBuildingMode(BuildMode::NONE);
}

}  // namespace game
