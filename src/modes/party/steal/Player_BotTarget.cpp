#include "modes/party/steal/Player_BotTarget.h"

#include "core/LoggerHelper.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "engine/base/Clock.h"
#include "modes/party/steal/Brainrot.h"
#include "modes/party/steal/StealModeUI.h"
#include "modes/party/steal/StealMode_SpotsHandler.h"
#include "modes/party/steal/StunnedPlayer.h"
#include "player/LocalPlayer.h"
#include "player/Player_FrontInteractionTrigger.h"

namespace game::Logic::StealMode {

Player_BotTarget* Player_BotTarget::Instance() {
    LocalPlayer* player = LocalPlayer::Instance();
    return player ? player->TargetTransform().GetComponent<Player_BotTarget>() : nullptr;
}

void Player_BotTarget::Start() {
    const auto bases = StealMode_SpotsHandler::Instance();
    if (!bases || bases->SpotsGroups.empty()) return;
    StealMode_SpotsGroup& base = *bases->SpotsGroups.front();
    playerInfo = std::make_shared<StealMode_PlayerInfo>(0, "You", &base);
    base.SetOwner(0, playerInfo);
    base.SetOwnerName("You");
    LocalPlayer::OnDied->Add(*this, &Player_BotTarget::OnPlayerDied);
    if (auto* front = FindComponent<Player_FrontInteractionTrigger>()) {
        front->OnEntered.Add(*this, &Player_BotTarget::OnCameUpTo);
        front->OnLeft.Add(*this, &Player_BotTarget::OnLeft);
    }
}

// --- Figures in front of the player ---

void Player_BotTarget::OnCameUpTo(Common::IInteractable& thing) {
    auto* figure = dynamic_cast<Brainrot*>(&thing);
    const auto screen = StealModeUI::Instance();
    if (!figure || !screen || !playerInfo) return;
    const bool hasRoom = playerInfo->SpotsGroup->TryGetFreeSpot();
    if (!figure->Owned) {
        hasRoom ? screen->ShowBuyBrainrotButton(*figure) : screen->ShowEmptySpotsWarning(*figure);
    } else if (!IsHoldingBrainrot() && figure->State == BrainrotState::AtSpot) {
        figure->OwnerId == 0 || hasRoom ? screen->ShowGrabButton(*figure) : screen->ShowEmptySpotsWarning(*figure);
    }
}

void Player_BotTarget::OnLeft(Common::IInteractable& thing) {
    const auto* figure = dynamic_cast<Brainrot*>(&thing);
    const auto screen = StealModeUI::Instance();
    if (!figure || !screen) return;
    screen->HideBuyBrainrotButton(*figure);
    screen->HideEmptySpotsWarning();
    if (figure->Owned) screen->HideGrabButton(*figure);
}

// --- Carrying a figure ---

void Player_BotTarget::GrabBrainrot(Brainrot& figure) {
    if (!_grabPoint) LoggerHelper::LogError("GrabBrainrot _grabPoint == null");
    held = figure;
    figure.DisableCollider();
    figure.SetParent(_grabPoint.Get());
    figure.transform.SetLocalPose({}, Quaternion::Identity);
}

void Player_BotTarget::ReleaseBrainrotToLastSpot() {
    if (held) {
        held->Release();
        held->SetToSpot(held->Spot.Get());
    }
    held = {};
}

void Player_BotTarget::ReleaseBrainrotToNewSpot() {
    StealMode_Spot* spot = playerInfo ? playerInfo->SpotsGroup->TryGetFreeSpot() : nullptr;
    if (!held || !spot) return ReleaseBrainrotToLastSpot();
    held->Release();
    held->ChangeOwnerAndSpotInstant(*spot, playerInfo->Id);
    held = {};
}

// --- Being hit ---

void Player_BotTarget::OnHit(Vector3 direction) {
    StunnedPlayer* copy = StunnedPlayer::Instance();
    if (stunned || !copy) return;
    // The player isn't knocked over in a car or while the free camera is on: he only loses the figure.
    const LocalPlayer* player = LocalPlayer::Instance();
    if (!gameObject.ActiveInHierarchy() || (player && player->IsAway())) return ReleaseBrainrotToLastSpot();
    stunned = true;
    hittableAgain = -1;
    ReleaseBrainrotToLastSpot();
    copy->SetSkin(GetComponentInChildren<SkinManagement::LoadCharacterSkin>(true)->SelectedSkin());
    copy->Show(transform.Position(), transform.Rotation(), direction);
    gameObject.SetActive(false);
}

void Player_BotTarget::FinishStun() {
    gameObject.SetActive(true);
    hittableAgain = Time().Now() + safeAfterStun;
}

void Player_BotTarget::Update() {
    if (stunned && hittableAgain >= 0 && Time().Now() >= hittableAgain) stunned = false;
}

}  // namespace game::Logic::StealMode
