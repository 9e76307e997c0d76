#pragma once

#include "modes/roleplay/quests/QuestBase.h"

namespace game {

// The player gets the name of another one and has to kill him, and nobody else. He waits for it while he is alone.
class KillerQuest : public QuestBase {
public:
    int targetPlayer = 0;  // by actor number: dying of something else doesn't save him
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
