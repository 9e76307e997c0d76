#pragma once

#include <optional>
#include <vector>

#include "engine/base/Event.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeListener.h"
#include "modes/roleplay/quests/QuestObjective.h"
#include "modes/roleplay/quests/QuestsConfig.h"

namespace game {

// A job that a player of the role-play city has accepted. Each device of the room has a copy, but only the player's own
// device runs it; on the others it stays `Available`. QuestManager starts it.
//
// A subclass fills `objectives` in OnQuestStarted. The job is done when the last objective is reached.
class QuestBase : public NetworkComponent, public RealtimeListener {
public:
    enum class QuestState { None, Available, InProgress, Completed, Failed };

    QuestsConfig::QuestData questData;
    QuestState State = QuestState::Available;
    std::vector<QuestObjectiveRef> objectives;  // stages of the job, in order
    int currentObjectiveIndex = 0;
    Event<QuestObjectiveRef> OnSubObjectiveCompleted;

    QuestObjective& CurrentObjective() const { return *objectives[size_t(currentObjectiveIndex)]; }

    virtual int GetReward() const;  // coins, depending on the player's level in his role
    virtual void StartQuest(const QuestsConfig::QuestData& data);
    virtual void CompleteQuest();
    virtual void FailQuest();
    virtual void CheckObjectives();  // starts the next objective when the current one is reached

    // Called on all devices by the player with the job.
    void SetPosition(Vector3 position) { transform.SetPosition(position); }
    // A random place on the map where one can walk, at most `maxDistance` from the navigation mesh. It is near this
    // height, or that of the streets, and not near the place where players appear.
    static Vector3 GetRandomPointOnMap(float maxDistance, std::optional<float> height = {});

    void Update() override { CheckObjectives(); }
    // The host removes the quests of players who have left.
    void OnPlayerLeft(Player&) override { RemoveWhenOwnerIsGone(); }
    void OnHostSwitched(Player&) override { RemoveWhenOwnerIsGone(); }

    static MethodTable Methods();

protected:
    virtual void OnQuestStarted() = 0;
    virtual void OnQuestCompleted() = 0;
    virtual void OnQuestFailed() {}
    virtual void OnObjectiveChanged(const QuestObjectiveRef& objective);

    void GiveWeapon();  // gives the player the weapon that the job needs
    void QuestFinish(bool success);
    void RemoveForAll();
    // Fails in the next frame, after the start of the quest has been completed.
    Routine FailAtOnce();

private:
    Routine RemoveLater();
    void RemoveWhenOwnerIsGone();
};

}  // namespace game
