#include "modes/roleplay/police/KillerQuest.h"

#include "core/Format.h"
#include "core/ShownName.h"
#include "engine/base/Log.h"
#include "engine/base/RandomSource.h"
#include "engine/net/RealtimeClient.h"
#include "engine/ui/Text.h"
#include "modes/roleplay/quests/QuestManager.h"
#include "online/session/NetPlayer.h"

namespace game {

// Doesn't set the state to InProgress: FindTarget() does so once there is a player to kill.
void KillerQuest::StartQuest(const QuestsConfig::QuestData& data) {
    questData = data;
    GiveWeapon();
    OnQuestStarted();
}

void KillerQuest::OnQuestStarted() { StartRoutine(FindTarget()); }

Routine KillerQuest::ShowWaiting() {
    for (size_t step = 0;; ++step) {
        if (QuestManager* jobs = QuestManager::Instance())
            jobs->UpdateObjectiveTxt(*this, "Waiting for target information" + std::string(step % 4, '.'));
        co_await Seconds(0.3f);
    }
}

static std::vector<Player*> OtherPlayersWithBody() {
    std::vector<Player*> found;
    if (const Room* room = Realtime().CurrentRoom())
        for (Player* player : room->Players())
            if (!player->IsMe() && NetPlayer::Of(player->Number())) found.push_back(player);
    return found;
}

Routine KillerQuest::FindTarget() {
    waitingForTargetInfoRoutin = StartRoutine(ShowWaiting());
    while (OtherPlayersWithBody().empty()) co_await Seconds(0.2f);
    StopRoutine(waitingForTargetInfoRoutin);
    const std::vector<Player*> others = OtherPlayersWithBody();
    const Player& target = *Random().Pick(others);
    Log::Info(target.Nickname());
    targetPlayer = target.Number();
    if (NetPlayer* own = NetPlayer::Instance()) own->OnKill.Add(*this, &KillerQuest::CheckTargetDie);
    auto objective = std::make_shared<QuestObjective>();
    objective->Description = "Find and kill: " + ShownName(target);
    objective->condition = [this] { return complited; };
    objective->TargetPosition = transform.Position();
    objective->HasMarker = false;
    objectives.push_back(objective);
    OnObjectiveChanged(objective);
    State = QuestState::InProgress;
}

void KillerQuest::CheckTargetDie(Player& killed) {
    Log::Info(Format("{0}, {1}, {2}", killed.Number(), targetPlayer, killed.Nickname()));
    if (killed.Number() == targetPlayer)
        complited = true;
    else
        FailQuest();
}

void KillerQuest::Update() {
    const Room* room = Realtime().CurrentRoom();
    if (State == QuestState::InProgress && !complited && room && !room->Find(targetPlayer)) FailQuest();
}

void KillerQuest::OnQuestCompleted() { End(); }
void KillerQuest::OnQuestFailed() { End(); }

void KillerQuest::End() {
    StopAllRoutines();  // one of them would show once more that the killer waits for a target
    if (NetPlayer* own = NetPlayer::Instance()) own->OnKill.RemoveAll(*this);
    RemoveForAll();
}

}  // namespace game
