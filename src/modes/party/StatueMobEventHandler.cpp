#include "modes/party/StatueMobEventHandler.h"

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/data/Preferences.h"

namespace game {

static std::string FinishedKey(const std::string& mob) { return "StatueMobEventFinished_" + mob; }

void StatueMobEventHandler::Wake() {
    if (!*instance) instance = Ref<StatueMobEventHandler>(this);
    gameObject.KeepAcrossScenes();
}

void StatueMobEventHandler::Start() {
    if (_currentMobType.empty()) return;
    const bool finished = IsEventFinished(_currentMobType);
    LoggerHelper::Log(
        Format("[StatueMobEventHandler] Start _currentMobType: {0} isFinished: {1}", _currentMobType, finished));
    if (finished) return;
    Timer.emplace(_timerId + _currentMobType, TIMER_LENGTH_MINUTES, [self = Ref<StatueMobEventHandler>(this)] {
        if (self) self->OnTimerFinished();
    });
    LoggerHelper::Log("[StatueMobEventHandler] Timer Inited");
}

void StatueMobEventHandler::Update() {
    if (Timer && Timer->IsRunning()) Timer->Tick();
}

void StatueMobEventHandler::OnTimerFinished() {
    if (IsEventFinished(_currentMobType)) return;
    SaveEventFinished(_currentMobType);
    OnEventEnded();
}

StatueMobEventHandler::EventStatus StatueMobEventHandler::GetEventStatus() const {
    return IsEventFinished(_currentMobType) ? EventStatus::Ended : EventStatus::Running;
}

bool StatueMobEventHandler::IsEventFinished(const std::string& mob) {
    return Preferences().GetInt(FinishedKey(mob)) == 1;
}

void StatueMobEventHandler::SaveEventFinished(const std::string& mob) {
    Preferences().SetInt(FinishedKey(mob), 1);
    Preferences().Save();
}

void StatueMobEventHandler::ClearData(const std::string& mob, const std::string& id) {
    Preferences().Delete("CountdownTimer_" + id);
    Preferences().Delete(FinishedKey(mob));
}

}  // namespace game
