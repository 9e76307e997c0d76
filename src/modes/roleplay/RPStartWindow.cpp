#include "modes/roleplay/RPStartWindow.h"

#include "catalogue/GameObjectManager.h"
#include "catalogue/KelvaryButtonContainer.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/LoggerHelper.h"
#include "core/ModeRules.h"
#include "economy/CoinsManager.h"
#include "engine/base/Coroutine.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Preferences.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/BuyProfession.h"
#include "modes/roleplay/ProfessionPanel.h"
#include "modes/roleplay/quests/QuestManager.h"
#include "modes/roleplay/quests/QuestsScreen.h"
#include "online/play/WeaponGravyGun.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_RoomCamera.h"
#include "player/EraseMapButton.h"
#include "player/MainUIManager.h"
#include "scene/AlphaSwitcher.h"
#include "services/AnalticsManager.h"

namespace game {

using TarnwickOnline::bl_GameManager;
using TarnwickOnline::bl_RoomCamera;

static constexpr const char* startMoneyGiven = "WasStartMoneyGiven";

// Checks again when the coins are given: another running game of this player may have given them, or sold him a role.
void RPStartWindow::GiveStartMoney() {
    constexpr int gift = 10;
    const auto isDue = [] { return Preferences().GetInt(startMoneyGiven) == 0 && *CoinsManager::coins < gift; };
    if (isDue()) CoinsManager::GiveOnce(gift, [&] { return Preferences().Change(isDue); });
}

void RPStartWindow::AwakeSingleton() {
    const bool damaged = RolesConfig::SetAsideDamagedData();
    if (professionPanelPrefab)
        for (const RolesConfig::Role& role : RolesConfig::Instance().Roles()) {
            GameObject& made = Instantiate(*professionPanelPrefab, professionPanelsParent.Get());
            made.SetActive(true);
            professionPanels.emplace_back(made.GetComponent<ProfessionPanel>());
            professionPanels.back()->SetPanel(role);
        }
    LocalPlayer::OnDied->Add(*this, &RPStartWindow::OnPlayerDied);
    if (!backgroundSwitcher || !ModeRules::Current().HasRoles()) return;
    backgroundSwitcher->gameObject.SetActive(true);
    backgroundSwitcher->SetAlpha(1);
    ShowPlayScreen(false);
    GiveStartMoney();
    // The file with the progress was put aside, so that the map can load.
    if (damaged) ShowWarning("Your progress in your roles could not be read", 10);
}

// Hides the play screen, which would shine through the window.
void RPStartWindow::ShowPlayScreen(bool on) {
    const auto hud = MainUIManager::Instance();
    if (hud && hud->canvasGroup) hud->canvasGroup->alpha = on ? 1 : 0;
}

// --- The choice ---

static void ShowCatalogueButton() {
    auto* container = FindComponent<KelvaryButtonContainer>(true);
    if (!container) return;
    container->CanBeActive = true;
    container->SetActive(true);
}

bool RPStartWindow::IsChoosing() const { return !entering.IsRunning() && (isRoleChanging || !NetPlayer::Instance()); }

void RPStartWindow::SelectProfession(const ProfessionPanel& panel) {
    if (IsChoosing()) SelectProfession(*panel.Role);
}

void RPStartWindow::SelectProfession(const RolesConfig::Role& role) {
    currentRole = &role;
    for (const auto& panel : professionPanels) panel->ShowChosen(panel->Role->type == role.type);
    ShowCatalogueButton();
}

void RPStartWindow::ShowWarning(std::string_view message, float seconds) {
    if (!warning) return;
    warning->SetText(message);
    StopRoutine(warningRoutine);
    warning->gameObject.SetActive(true);
    warningRoutine = StartRoutine(HideWarningLater(seconds));
}

Routine RPStartWindow::HideWarningLater(float seconds) {
    co_await Seconds(seconds);
    warning->gameObject.SetActive(false);
}

bool RPStartWindow::Pay() {
    if (RolesConfig::IsUnlocked(currentRole->type)) return true;
    const Payment payment = BuyProfession(*currentRole);
    if (payment == Payment::Done) Preferences().SetInt(startMoneyGiven, 1);
    if (payment == Payment::TooFewCoins) ShowWarning("Not enough money");
    if (payment == Payment::Failed) ShowWarning("It could not be saved.");
    return payment == Payment::Done;
}

void RPStartWindow::OnContinueButtonClick() {
    if (!currentRole) return ShowWarning("You have to choose a role");
    if (!IsChoosing() || !Pay()) return;
    entering = StartRoutine(NetPlayer::Instance() ? ChangeRole() : EnterCity());
    AnalticsManager::RpRoleSelected(NameOf(currentRole->type));
}

static Task<> ForgetSelectedItem() {
    try {
        if (GameObjectManager* registry = GameObjectManager::Instance())
            co_await registry->SetCurrentGO(GameObjectType::None);
    } catch (const std::exception& problem) {  // an error here must not keep the player out of the city
        LoggerHelper::LogError(std::string("[RPStartWindow] OnContinueButtonClick error: ") + problem.what());
    }
    if (MainKelvaryPanel* panel = MainKelvaryPanel::Instance()) panel->ClearSelectedChooseButton();
}

// Waits until the player has a body: he may have chosen his role before the room was ready.
Routine RPStartWindow::EnterCity() {
    while (!NetPlayer::Instance()) {
        const auto match = bl_GameManager::Instance();
        if (match && !Realtime().IsQueuePaused()) match->SpawnPlayer(TarnwickOnline::Team::None);
        co_await NextFrame();
    }
    co_await ForgetSelectedItem();
    Close();
}

void RPStartWindow::Close() {
    roleSelected = true;
    isRoleChanging = false;
    if (wayBackToPlay) wayBackToPlay->SetActive(false);
    ShowPlayScreen(true);
    if (!backgroundSwitcher) return;
    backgroundSwitcher->Switch(false, [window = backgroundSwitcher] { window->gameObject.SetActive(false); });
}

// --- Another role ---

void RPStartWindow::SetPlayerShown(bool shown) {
    NetPlayer* player = NetPlayer::Instance();
    if (!player) return;
    ViewOf(player->gameObject)->Call(&NetPlayer::SetSyncActive, Target::All.LatestOnly(), shown);
    const auto camera = bl_RoomCamera::Instance();
    if (!camera) return;
    if (!shown) camera->LookDownAt(player->transform.Position());
    camera->SetActive(!shown);
}

bool RPStartWindow::MayChangeRole() {
    const NetPlayer* player = NetPlayer::Instance();
    return player && player->IsAlive() && !player->InsideVehicle && !player->IsInPrison && !player->IsStunned();
}

void RPStartWindow::ShowWindow() {
    if (isRoleChanging || !MayChangeRole()) return;
    isRoleChanging = true;
    if (wayBackToPlay) wayBackToPlay->SetActive(true);
    roleSelected = false;
    backgroundSwitcher->gameObject.SetActive(true);
    backgroundSwitcher->Switch(true);
    ShowPlayScreen(false);
    if (const QuestManager* jobs = QuestManager::Instance(); jobs && jobs->questsScreen)
        jobs->questsScreen->ConfirmOrRejectQuest(false);
    NetPlayer& player = *NetPlayer::Instance();
    if (IGravityGun* gun = player.GravityGun()) gun->Throw();  // a held object would stay in the air
    SetPlayerShown(false);
    player.OnPutInTheJail.RemoveAll(*this);
    player.OnPutInTheJail.Add(*this, &RPStartWindow::CancelRoleChanging);
    for (const auto& panel : professionPanels) panel->UpdateSaveData();
}

void RPStartWindow::CancelRoleChanging() {
    if (!isRoleChanging) return;
    SetPlayerShown(true);
    SelectOwnRole();
    Close();
}

// Selects the role that the player has, not the one that he was looking at.
void RPStartWindow::SelectOwnRole() {
    const RolesConfig::Role* own = NetPlayer::OwnRole();
    if (const auto* role = own ? RolesConfig::Instance().GetRoleByType(own->type) : nullptr) SelectProfession(*role);
}

void RPStartWindow::OnPlayerDied() {
    if (!isRoleChanging) return;
    SelectOwnRole();
    Close();
}

Routine RPStartWindow::ChangeRole() {
    SetPlayerShown(true);
    const RolesConfig::Role* own = NetPlayer::OwnRole();
    if (!own || own->type != currentRole->type) {
        co_await ForgetSelectedItem();
        const auto hud = MainUIManager::Instance();
        if (hud && hud->eraseMapButton) hud->eraseMapButton->EraseInstant();
        SetNewRole(currentRole->type);
    }
    Close();
}

void RPStartWindow::SetNewRole(RolesConfig::RoleType type) {
    NetPlayer* player = NetPlayer::Instance();
    if (!player) return;
    NetworkView& view = *ViewOf(player->gameObject);
    view.Call(&NetPlayer::ResetRole, Target::All.LatestOnly());
    if (QuestManager* jobs = QuestManager::Instance()) jobs->FailAllQuests();
    view.Call(&NetPlayer::SetRole, Target::All.LatestOnly(), type, true);
}

}  // namespace game
