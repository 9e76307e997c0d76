#include "online/building/GameInputHandler.h"

#include "catalogue/GameObjectManager.h"
#include "core/Authority.h"
#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/data/Resources.h"
#include "online/building/BuildingPart.h"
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
    if (!IsOwn()) return;
    m_InputAction->Building.Enable();
    LocalPlayer::OnToolChanged->Add(*this, &GameInputHandler::FollowPlayer);
    FollowPlayer();
}

void GameInputHandler::OnDisable() {
    m_InputAction->Building.Disable();
    LocalPlayer::OnToolChanged->RemoveAll(*this);
    FollowPlayer();
}

// The chosen part is remembered when the player dies. In a vehicle his avatar is inactive, and this component with it.
bool GameInputHandler::ShowsGhost() const {
    const NetPlayer* player = NetPlayer::Instance();
    const GameObjectManager* chosen = GameObjectManager::Instance();
    return player && player->BuildingSystem == this && IsActiveAndEnabled() && player->IsAlive() &&
           player->InHand() == HandTool::GravityGun && chosen && !chosen->CurrentItem().constructionPart.empty() &&
           ModeRules::Current().HasTab(ChapterType::Buildings);
}

void GameInputHandler::FollowPlayer() {
    const bool shows = ShowsGhost();
    if (shows) ChangePart(GameObjectManager::Instance()->CurrentItem().constructionPart);
    ChangeBuildingMode(shows ? BuildMode::PLACE : BuildMode::NONE);
}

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

bool GameInputHandler::PlacePart() {
    if (!Placer() || !TryPassSoccerPlacementRules() || !Placer()->PlacingBuildingPart()) return false;
    m_LastActionTime = Time().Now();
    const bool wasEdited = Placer()->LastBuildMode() == BuildMode::EDIT;
    if (m_InputSettings.m_ResetModeAfterPlacing || (m_InputSettings.m_ResetModeAfterEditing && wasEdited))
        ChangeBuildingMode(BuildMode::NONE);
    return true;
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
