#include "modes/roleplay/police/PolicemanQuest.h"

#include "core/ShownName.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "engine/ui/Text.h"
#include "modes/roleplay/police/Policeman.h"
#include "online/session/NetPlayer.h"

namespace game {

static Player* FindPlayer(int number) {
    const Room* room = Realtime().CurrentRoom();
    return room ? room->Find(number) : nullptr;
}

void PolicemanQuest::OnQuestStarted() {
    const NetPlayer* own = NetPlayer::Instance();
    policeman = Ref<Policeman>(own ? own->GetComponent<Policeman>() : nullptr);
    criminal = policeman ? policeman->lastCriminal : 0;
    if (!FindPlayer(criminal)) {
        StartRoutine(FailAtOnce());
        return;
    }
    policeman->OnQuestStarted(criminal, *this);
    AddNewObjective(PlaceOfCriminal());
    started = true;
}

// Place of the criminal, or the last known one while he has no body.
Vector3 PolicemanQuest::PlaceOfCriminal() {
    if (const NetPlayer* body = NetPlayer::Of(criminal)) lastSeen = body->Whereabouts();
    return lastSeen;
}

void PolicemanQuest::AddNewObjective(Vector3 position) {
    const auto text =
        questData.objectives.empty() ? QuestsConfig::QuestData::Objective() : questData.objectives.front();
    constexpr float near = 3;  // metres
    auto objective = std::make_shared<QuestObjective>();
    objective->Description = text.target + " " + ShownName(*FindPlayer(criminal));
    objective->condition = [position] {
        const NetPlayer* player = NetPlayer::Instance();
        return player && Vector3::Distance(player->Whereabouts(), position) <= near;
    };
    objective->TargetPosition = position;
    objective->HasMarker = text.hasMarker;
    objectives = {objective};
    OnObjectiveChanged(objective);
}

// Reaching the place doesn't complete the quest, as the criminal has moved on.
void PolicemanQuest::CheckObjectives() {
    if (State != QuestState::InProgress || objectives.empty() || !started) return;
    // The criminal may have been dead at the start of the chase, and comes back now.
    const bool isFound = lastSeen == Vector3::Zero && NetPlayer::Of(criminal);
    if (!FindPlayer(criminal))
        FailQuest();
    else if (isFound || objectives.front()->TryComplete())
        AddNewObjective(PlaceOfCriminal());
}

void PolicemanQuest::OnQuestCompleted() { Log::Info("Quest Finished: " + questData.questName); }

void PolicemanQuest::OnQuestFailed() {
    if (policeman) policeman->StopChasing(criminal);
    RemoveForAll();
}

}  // namespace game
