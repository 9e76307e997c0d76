#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Singleton.h"
#include "modes/roleplay/quests/QuestBase.h"

namespace game {

class PointerManager;
class QuestsScreen;

// Offers the local player jobs that fit his role, starts those that he accepts, and pays for them. It ends them when he
// dies, is put in jail or takes another role.
class QuestManager : public NewestSingleton<QuestManager> {
public:
    std::vector<Ref<QuestBase>> activeQuests;
    std::vector<Ref<QuestBase>> questsToRemove;  // finished; removed from `activeQuests` at the end of Update()
    std::optional<QuestsConfig::QuestData> currentSuggestedQuestData;  // the latest offer
    Ref<QuestsScreen> questsScreen;
    Ref<PointerManager> pointerManager;
    bool IsRoleplayWorkState = true;  // the player wants to be offered jobs
    bool shorQuestTime = false;       // the next offer comes after a few seconds
    int debugProgression = 1;

    // Called for each new body of the local player.
    void Init();

    void SuggestQuest();
    void SuggestQuestById(const std::string& id);
    bool CanSuggestQuest() const;
    // True while a window or a pop-up of the city is open: the time to answer an offer would run out below it.
    bool AreOffersCovered() const;
    void ConfirmQuest();
    void SetRoleplayWorkState(bool works);
    void ToggleRoleplayWorkState() { SetRoleplayWorkState(!IsRoleplayWorkState); }
    void ToggleWorkRestState() { ToggleRoleplayWorkState(); }
    int CurrentReward() const;     // coins for a job, by the player's role and level
    float WaitQuestDelay() const;  // seconds from one job to the next offer
    static bool wasFirstQuest();   // the player has accepted a job at least once
    static void SetWasFirstQuest(bool was);

    // --- Called by the quests ---
    void OnObjectiveChanged(QuestBase& quest, const QuestObjectiveRef& objective);
    void UpdateObjectiveTxt(QuestBase& quest, const std::string& text);
    void QuestFinished(bool success, QuestBase& quest);
    // Gives the weapon that the quest needs, or takes it away again.
    Routine SetQuestWeapon(Ref<QuestBase> quest, bool give, TarnwickOnline::LootType weapon);

    void FailAllQuests();
    void OutOfAmmo();

    // --- For developers ---
    void CompleteLastQuest();
    void FailLastQuest();
    void AddDebugProgression();
    std::string GetSuggestionStateLog() const;

    void AwakeSingleton() override;
    void Update() override;

private:
    Routine SuggestQuests();
    void RestartSuggestions();
    void OnDied();
    void OnPutInTheJail();

    RoutineHandle questSuggestionRoutine;
    bool diedAtWork = false;  // the player's last life ended during a job
};

}  // namespace game
