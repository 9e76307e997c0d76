#pragma once

#include "modes/roleplay/quests/QuestBase.h"

namespace game {

// The player has to kill one certain player and nobody else. While he is alone in the room, the quest waits for a
// target.
class KillerQuest : public QuestBase {
public:
    int targetPlayer = 0;  // number of the player to be killed; dying of something else doesn't end the quest
    bool complited = false;

    void CheckTargetDie(Player& killed);

    void StartQuest(const QuestsConfig::QuestData& data) override;
    void Update() override;

protected:
    void OnQuestStarted() override;
    void OnQuestCompleted() override;
    void OnQuestFailed() override;

private:
    Routine FindTarget();
    Routine ShowWaiting();
    void End();

    RoutineHandle waitingForTargetInfoRoutin;
};

}  // namespace game
