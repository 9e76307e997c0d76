#include "modes/party/StatueMobEvent_MapHandler.h"

#include <utility>

#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "modes/party/StatueMobEventHandler.h"
#include "services/AnalticsManager.h"
#include "services/GameMapEventsSender.h"

namespace game {

using EventStatus = StatueMobEventHandler::EventStatus;

static std::string UnlockedKey(const std::string& mob) { return "StatueMobEventUnlocked_" + mob; }
static std::string CurrentMob() {
    const auto* event = StatueMobEventHandler::Instance();
    return event ? event->CurrentMobType() : "";
}

// --- The statue appears ---

void StatueMobEvent_MapHandler::Wake() {
    const bool gone = GameStatus::IsOnline() || !StatueMobEventHandler::Instance() || IsMobUnlocked(CurrentMob());
    gone ? Remove() : SpawnStatue();
}

void StatueMobEvent_MapHandler::OnEnable() {
    if (auto* event = StatueMobEventHandler::Instance())
        event->OnEventEnded.Add(*this, &StatueMobEvent_MapHandler::OnEventEnded);
}

void StatueMobEvent_MapHandler::OnDisable() {
    if (auto* event = StatueMobEventHandler::Instance())
        event->OnEventEnded.Remove(*this, &StatueMobEvent_MapHandler::OnEventEnded);
}

void StatueMobEvent_MapHandler::SpawnStatue() {
    if (!placing.IsRunning()) placing = StartRoutine(PlaceStatue());
}

Routine StatueMobEvent_MapHandler::PlaceStatue() {
    const Ref<GameObject> original(Resources().Load<GameObject>(STATUE_PREFAB_PATH));
    co_await NextFrame();
    if (!original) co_return;
    GameObject& content = Instantiate(*original, &transform);
    content.GetTransform().SetLocalPosition({});
    content.GetTransform().SetLocalRotation(Quaternion::Identity);
    content.GetTransform().SetLocalScale(Vector3::One);
    content.SetActive(true);
    _statue = content.GetComponent<StatueMobEvent_MapStatue>();
    _globalTimerDisplay = content.GetComponentInChildren<GlobalTimerDisplay>(true);
    _shatteringModel = content.GetComponentInChildren<StatueMobEvent_ShatteringModel>(true);
    co_await NextFrame();
    Initialize();
    const auto* event = StatueMobEventHandler::Instance();
    if (event && event->Timer && _globalTimerDisplay) _globalTimerDisplay->Initialize(*event->Timer);
    const std::string seen = "StatueSaw_" + CurrentMob();
    if (Preferences().GetInt(seen) == 1) co_return;
    AnalticsManager::SendEvent("mob_statue_saw");
    Preferences().SetInt(seen, 1);
}

void StatueMobEvent_MapHandler::Initialize() {
    const auto* event = StatueMobEventHandler::Instance();
    if (!event || std::exchange(_initialized, true)) return;
    const EventStatus status = event->GetEventStatus();
    const bool unlocked = IsMobUnlocked(CurrentMob());
    LoggerHelper::Log(Format("[StatueMobEvent_Statue] Initialize() status: {0},  isAlreadyUnlocked {1}",
                             status == EventStatus::Ended ? "Ended" : "Running", unlocked));
    if (unlocked) return Remove();
    SetupStatue();
    if (status == EventStatus::Ended) TryUnlockMob(true);
}

void StatueMobEvent_MapHandler::SetupStatue() {
    if (std::exchange(_statueIsSetup, true)) return;
    const auto* event = StatueMobEventHandler::Instance();
    if (!_shatteringModel) {
        LoggerHelper::Log("[StatueMobEvent_Statue] SetupStatue() _shatteringModel == null");
        return;
    }
    if (!event)
        LoggerHelper::Log("[StatueMobEvent_Statue] StatueMobEventHandler.Instance == null");
    else if (!event->Timer)
        LoggerHelper::Log("[StatueMobEvent_Statue] StatueMobEventHandler.Instance.Timer == null");
    if (event && event->Timer)
        _shatteringModel->Initialize(event->Timer->MinutesTotal(), event->Timer->SecondsLeft());
    else
        _shatteringModel->Initialize(StatueMobEventHandler::TIMER_LENGTH_MINUTES, 0);
}

// --- The statue comes to life ---

void StatueMobEvent_MapHandler::OnEventEnded() {
    if (!_statue) return;  // PlaceStatue() checks the state of the event when the statue is ready
    _initialized ? TryUnlockMob(false) : Initialize();
}

void StatueMobEvent_MapHandler::TryUnlockMob(bool onStart) {
    if (IsMobUnlocked(CurrentMob())) return Remove();
    UnlockMob(onStart);
    SaveMobUnlocked(CurrentMob());
    RedrawUnlockedUI(true);
    AnalticsManager::SendEvent("mob_statue_unlocked");
}

void StatueMobEvent_MapHandler::UnlockMob(bool onStart) { StartRoutine(ComeAlive(onStart)); }

Routine StatueMobEvent_MapHandler::ComeAlive(bool onStart) {
    co_await NextFrame();
    while (onStart && !GameMapEventsSender::IsMapLoadedNow()) co_await NextFrame();
    _statue->ExplosionFX->gameObject.SetActive(true);
    _statue->ExplosionFX->Play();
    co_await Seconds(1.6f);
    _statue->Animator->SetEnabled(true);
    _statue->Animator->SetTrigger("Dance1");
    _statue->Fireworks->SetActive(true);
}

bool StatueMobEvent_MapHandler::IsMobUnlocked(const std::string& mob) {
    return Preferences().GetInt(UnlockedKey(mob)) == 1;
}

void StatueMobEvent_MapHandler::SaveMobUnlocked(const std::string& mob) {
    Preferences().SetInt(UnlockedKey(mob), 1);
    Preferences().Save();
}

void StatueMobEvent_MapHandler::ClearSavedData(const std::string& mob) { Preferences().Delete(UnlockedKey(mob)); }

void StatueMobEvent_MapHandler::RedrawUnlockedUI(bool unlocked) {
    _statue->UnlockedTextObject->SetActive(unlocked);
    _statue->TimerObject->SetActive(!unlocked);
}

void StatueMobEvent_MapHandler::Remove() {
    LoggerHelper::Log("[StatueMobEvent_Statue] Remove");
    Destroy(gameObject);
}

}  // namespace game
