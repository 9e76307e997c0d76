#include "modes/roleplay/quests/QuestManager.h"

#include <algorithm>

#include "catalogue/GameObjectConfig.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/Format.h"
#include "core/WindowOverGame.h"
#include "economy/CoinsManager.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/data/Preferences.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/RPStartWindow.h"
#include "modes/roleplay/RPTaskUI.h"
#include "modes/roleplay/quests/QuestsScreen.h"
#include "online/session/GunBuilder.h"
#include "online/session/NetPlayer.h"
#include "player/ChangeWeaponPanel.h"
#include "player/PointerManager.h"
#include "player/ShootButton.h"

namespace game {

namespace {

constexpr const char* firstQuestKey = "FirstQuest";

bool IsPanelOpen() {
    const MainKelvaryPanel* panel = MainKelvaryPanel::Instance();
    return panel && panel->gameObject.ActiveInHierarchy();
}

}  // namespace

void QuestManager::AwakeSingleton() {
    shorQuestTime = *GameObjectConfig::isStandalone;
    RestartSuggestions();
}

void QuestManager::Init() {
    NetPlayer* player = NetPlayer::Instance();
    if (!player) return;
    if (player->Health) player->Health->MyOnDied.Add(*this, &QuestManager::OnDied);
    player->OnPutInTheJail.Add(*this, &QuestManager::OnPutInTheJail);
    // The death screen has hidden the result of the last job.
    if (std::exchange(diedAtWork, false) && questsScreen) questsScreen->ShowResult();
}

void QuestManager::OnDied() {
    diedAtWork = !activeQuests.empty();
    FailAllQuests();
}

void QuestManager::OnPutInTheJail() {
    if (questsScreen) questsScreen->ConfirmOrRejectQuest(false);
    FailAllQuests();
}

// --- Offers ---

// Stops the previous loop first: two of them would offer twice as many jobs.
void QuestManager::RestartSuggestions() {
    StopRoutine(questSuggestionRoutine);
    questSuggestionRoutine = StartRoutine(SuggestQuests());
}

Routine QuestManager::SuggestQuests() {
    while (true) {
        co_await Until([this] { return NetPlayer::OwnRole() && activeQuests.empty(); });
        co_await Seconds(WaitQuestDelay());
        co_await Until([this] { return CanSuggestQuest() && *RPStartWindow::roleSelected && !AreOffersCovered(); });
        SuggestQuest();
        co_await While([this] { return questsScreen && questsScreen->IsQuestSuggesting(); });
    }
}

float QuestManager::WaitQuestDelay() const {
    constexpr float soon = 5;
    const RolesConfig::Role* role = NetPlayer::OwnRole();
    return shorQuestTime || !wasFirstQuest() || !role ? soon : role->questsFrequency;
}

bool QuestManager::CanSuggestQuest() const {
    const NetPlayer* player = NetPlayer::Instance();
    return IsRoleplayWorkState && questsScreen && !questsScreen->IsQuestSuggesting() && activeQuests.empty() &&
           NetPlayer::OwnRole() && player->Health && !player->Health->IsDeath() && !player->IsInPrison;
}

bool QuestManager::AreOffersCovered() const { return FindComponent<WindowOverGame>() || RPTaskUI::IsCovered(); }

void QuestManager::SuggestQuest() {
    const RolesConfig::Role* role = NetPlayer::OwnRole();
    if (!IsRoleplayWorkState || !role) return;
    const auto* quest = QuestsConfig::Instance().GetQuestForRole(role->type);
    if (!quest || !quest->IsAvailable()) return;
    currentSuggestedQuestData = *quest;
    if (questsScreen) questsScreen->SuggestQuest(*quest);
}

void QuestManager::SuggestQuestById(const std::string& id) {
    if (!IsRoleplayWorkState) return;
    const auto* quest = QuestsConfig::Instance().GetQuestById(id);
    currentSuggestedQuestData = quest ? std::optional(*quest) : std::nullopt;
    if (quest && quest->IsAvailable() && questsScreen) questsScreen->SuggestQuest(*quest);
}

void QuestManager::SetRoleplayWorkState(bool works) {
    if (std::exchange(IsRoleplayWorkState, works) != works && !works && questsScreen)
        questsScreen->RejectQuestInstant();
}

bool QuestManager::wasFirstQuest() { return Preferences().GetInt(firstQuestKey) == 1; }
void QuestManager::SetWasFirstQuest(bool was) { Preferences().SetInt(firstQuestKey, was ? 1 : 0); }

std::string QuestManager::GetSuggestionStateLog() const {
    const NetPlayer* player = NetPlayer::Instance();
    const RolesConfig::Role* role = NetPlayer::OwnRole();
    return Format(
        "role={0}, roleSelected={1}, activeQuests={2}, isDead={3}, isInPrison={4}, kelvaryOpen={5}, "
        "screenSuggesting={6}, screenActive={7}, canSuggest={8}",
        role ? std::string(NameOf(role->type)) : "null", *RPStartWindow::roleSelected, activeQuests.size(),
        player && player->Health && player->Health->IsDeath(), player && player->IsInPrison, IsPanelOpen(),
        questsScreen && questsScreen->IsQuestSuggesting(), questsScreen && questsScreen->gameObject.ActiveInHierarchy(),
        CanSuggestQuest());
}

// --- Accepted jobs ---

void QuestManager::ConfirmQuest() {
    if (!IsRoleplayWorkState || !currentSuggestedQuestData) return;
    SetWasFirstQuest(true);
    const QuestsConfig::QuestData data = *currentSuggestedQuestData;
    GameObject* object = Realtime().Instantiate("QuestPrefabs/" + data.questID, {}, Quaternion::Identity);
    auto* quest = object ? object->GetComponent<QuestBase>() : nullptr;
    if (!quest) return Log::Error("There is no quest " + data.questID);
    activeQuests.emplace_back(quest);
    StopRoutine(questSuggestionRoutine);
    quest->StartQuest(data);
}

void QuestManager::Update() {
    for (size_t i = 0; i < activeQuests.size(); ++i)
        if (const Ref<QuestBase> quest = activeQuests[i]; quest && quest->State == QuestBase::QuestState::InProgress)
            quest->CheckObjectives();
    std::erase_if(activeQuests, [this](const Ref<QuestBase>& quest) {
        return !quest || std::ranges::count(questsToRemove, quest) > 0;
    });
    questsToRemove.clear();
    // Begins to offer jobs again if the host has removed one before it was finished.
    if (activeQuests.empty() && !questSuggestionRoutine.IsRunning()) RestartSuggestions();
}

void QuestManager::OnObjectiveChanged(QuestBase& quest, const QuestObjectiveRef& objective) {
    UpdateObjectiveTxt(quest, objective->Description);
    if (pointerManager) pointerManager->SetCurrentPointerPos(quest, objective);
}

void QuestManager::UpdateObjectiveTxt(QuestBase& quest, const std::string& text) {
    if (questsScreen) questsScreen->UpdateObjectiveTxt(quest, text);
}

int QuestManager::CurrentReward() const {
    const RolesConfig::Role* role = NetPlayer::OwnRole();
    return role ? RolesConfig::GetQuestReward(*role) : 0;
}

void QuestManager::QuestFinished(bool success, QuestBase& quest) {
    if (success) CoinsManager::ChangeCoins(quest.GetReward());
    // Shows the payment before the player may reach a new level, which would change it.
    if (questsScreen) questsScreen->QuestFinished(success, quest);
    if (const RolesConfig::Role* role = success ? NetPlayer::OwnRole() : nullptr)
        RolesConfig::UpdateRoleProogression(role->type, 1);
    questsToRemove.emplace_back(quest);
    RestartSuggestions();
    if (pointerManager) pointerManager->Deactivate(quest);
}

Routine QuestManager::SetQuestWeapon(Ref<QuestBase> quest, bool give, TarnwickOnline::LootType weapon) {
    const auto needsItToo = [&](const Ref<QuestBase>& other) {
        return other && other != quest && other->questData.questID == quest->questData.questID &&
               std::ranges::count(questsToRemove, other) == 0;
    };
    if (!give && std::ranges::any_of(activeQuests, needsItToo)) co_return;
    // A player without a role is getting another one, which brings a weapon of its own.
    if (const auto* window = RPStartWindow::Instance(); !NetPlayer::OwnRole() || (window && window->isRoleChanging))
        co_return;
    if (ShootButton* button = ShootButton::Instance()) button->CancelAim();
    co_await While([] { return ShootButton::Instance() && ShootButton::Instance()->AimActive; });
    NetPlayer* player = NetPlayer::Instance();
    if (!player) co_return;
    if (!player->IsInPrison) player->PickUpLoot(weapon);
    // Makes the gun button bring the weapon of the player's role again.
    const auto own = !give && player->Role ? TarnwickOnline::GunOf(player->Role->defaultWeapon) : std::nullopt;
    if (auto* guns = own ? ChangeWeaponPanel::Instance() : nullptr) guns->OnWeaponPickedUp(*own);
}

// Works on a copy of the list, since each failing quest may change it.
static void FailEach(std::vector<Ref<QuestBase>> quests, auto condition) {
    for (const Ref<QuestBase>& quest : quests)
        if (quest && condition(*quest)) quest->FailQuest();
}

void QuestManager::FailAllQuests() {
    FailEach(activeQuests, [](const QuestBase&) { return true; });
}

void QuestManager::OutOfAmmo() {
    FailEach(activeQuests, [](const QuestBase& quest) { return quest.questData.failOnOutOfAmmo; });
}

// --- For developers ---

void QuestManager::CompleteLastQuest() {
    if (!activeQuests.empty() && activeQuests.back()) activeQuests.back()->CompleteQuest();
}

void QuestManager::FailLastQuest() {
    if (!activeQuests.empty() && activeQuests.back()) activeQuests.back()->FailQuest();
}

void QuestManager::AddDebugProgression() {
    if (const RolesConfig::Role* role = NetPlayer::OwnRole())
        RolesConfig::UpdateRoleProogression(role->type, debugProgression);
}

}  // namespace game
