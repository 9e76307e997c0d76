#pragma once

#include <optional>
#include <vector>

#include "engine/base/Event.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeListener.h"
#include "modes/roleplay/quests/QuestObjective.h"
#include "modes/roleplay/quests/QuestsConfig.h"

namespace game {

// A job that a player of the role-play city has taken on. Every device of the room has a copy, but only his own runs
// it: on the others it stays `Available`. QuestManager starts it.
//
// A kind of job fills `objectives` in OnQuestStarted, and is done when the last of them is reached.
class QuestBase : public NetworkComponent, public RealtimeListener {
public:
    enum class QuestState { None, Available, InProgress, Completed, Failed };

    QuestsConfig::QuestData questData;
    QuestState State = QuestState::Available;
    std::vector<QuestObjectiveRef> objectives;  // its stages, in order
    int currentObjectiveIndex = 0;
    Event<QuestObjectiveRef> OnSubObjectiveCompleted;

    QuestObjective& CurrentObjective() const { return *objectives[size_t(currentObjectiveIndex)]; }

    virtual int GetReward() const;  // coins, by the level in his profession
    virtual void StartQuest(const QuestsConfig::QuestData& data);
    virtual void CompleteQuest();
    virtual void FailQuest();
    virtual void CheckObjectives();  // goes on to the next stage when this one is done

    // On all devices, when its owner says so.
    void SetPosition(Vector3 position) { transform.SetPosition(position); }
    // Somewhere on the map where one can walk, at most this far from the mesh, near this height or that of the streets.
    // Not where players come into the game.
    static Vector3 GetRandomPointOnMap(float maxDistance, std::optional<float> height = {});

    void Update() override { CheckObjectives(); }
    // When a player has left, the host removes his quests.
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
    // In the next frame: the start has to come to its end first.
    Routine FailAtOnce();

private:
    Routine RemoveLater();
    void RemoveWhenOwnerIsGone();
};

}  // namespace game
