#pragma once

#include "modes/roleplay/quests/QuestBase.h"

namespace game {

class Policeman;

// A policeman chases a player who has just killed somebody. The arrow shows where the criminal was, and jumps to his
// present place when the policeman has reached it. The quest ends with the arrest, or when the criminal's stars have
// run out; see Policeman.
class PolicemanQuest : public QuestBase {
public:
    Ref<Policeman> policeman;
    int criminal = 0;  // number of the player
    bool started = false;

    void AddNewObjective(Vector3 position);

    void CheckObjectives() override;

protected:
    void OnQuestStarted() override;
    void OnQuestCompleted() override;
    void OnQuestFailed() override;

private:
    Vector3 PlaceOfCriminal();

    Vector3 lastSeen;  // last known place of the criminal; zero: none yet
};

}  // namespace game
