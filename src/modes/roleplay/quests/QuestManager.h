#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Singleton.h"
#include "modes/roleplay/quests/QuestBase.h"

namespace game {

class PointerManager;
class QuestsScreen;

// Offers the own player jobs that fit his profession, starts those that he takes, pays for them, and ends them when he
// dies, is jailed or takes another profession.
class QuestManager : public NewestSingleton<QuestManager> {
public:
    std::vector<Ref<QuestBase>> activeQuests;
    std::vector<Ref<QuestBase>> questsToRemove;  // done; they leave the list above at the end of the frame
    std::optional<QuestsConfig::QuestData> currentSuggestedQuestData;  // of the latest offer
    Ref<QuestsScreen> questsScreen;
    Ref<PointerManager> pointerManager;
    bool IsRoleplayWorkState = true;  // he wants to be offered jobs
    bool shorQuestTime = false;       // offers come quickly
    int debugProgression = 1;

    // For each new body of the own player.
    void Init();

    void SuggestQuest();
    void SuggestQuestById(const std::string& id);
    bool CanSuggestQuest() const;
    void ConfirmQuest();
    void SetRoleplayWorkState(bool works);
    void ToggleRoleplayWorkState() { SetRoleplayWorkState(!IsRoleplayWorkState); }
    void ToggleWorkRestState() { ToggleRoleplayWorkState(); }
    int CurrentReward() const;     // coins for any job, by his profession and level
    float WaitQuestDelay() const;  // seconds from one job to the next offer
    static bool wasFirstQuest();   // he has taken one, ever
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
    void OnPutInTheJail();

    RoutineHandle questSuggestionRoutine;
};

}  // namespace game
