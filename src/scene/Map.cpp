#include "scene/Map.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "boot/LoadScreen.h"
#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "core/iOSManager.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Preferences.h"
#include "player/iOSSaves.h"
#include "player/iOS_UI_MissionPanel.h"
#include "scene/MissionCore.h"

namespace game {

void Map::Wake() {
    if (GameStatus::IsOnline()) return;
    prefsName = std::string(NameOf(_mapType)) + "Opens";
    Preferences().SetInt(prefsName, Preferences().GetInt(prefsName) + 1);
    if (!iOSManager::IsIOS()) return;
    if (iOSSaves::IsMissionPlay())
        CreateMission();
    else
        RemoveMissionContent();
}

void Map::CreateMission() {
    if (_mapType > MapType::BigCity2) return;
    const std::string name = std::string(NameOf(_mapType)) + "Mission";
    LoggerHelper::Log(name);
    const auto resource = EnumFromName<iOSManager::PrefabResourceType>(name);
    GameObject* mission = resource ? iOSManager::GetResource(*resource) : nullptr;
    if (!mission) return;
    GameObject& placed = Instantiate(*mission, &transform);
    placed.GetTransform().SetLocalPose({}, Quaternion::Identity);
}

void Map::RemoveMissionContent() {
    for (CombatActorBase* actor : FindComponents<CombatActorBase>(true)) Destroy(actor->gameObject);
    for (MissionCore* core : FindComponents<MissionCore>(true)) Destroy(core->gameObject);
}

Routine Map::LetLoadingScreenClose() {
    if (GameStatus::IsOnline()) co_await NextFrame();
    co_await RealSeconds(1);
    if (LoadScreen* screen = FindComponent<LoadScreen>()) screen->secondScene = true;
}

void Map::IncreaseMissionValue(TypeOfMission type) {
    if (!iOSManager::IsIOS() || !iOSSaves::IsMissionPlay() || type != _missionType) return;
    ++CurrentMissionValue;
    const Ref<iOS_UI_MissionPanel> panel = iOS_UI_MissionPanel::Instance();
    if (panel && type == TypeOfMission::Reach) panel->UpdateMissionReachValue(CurrentMissionValue, _missionTargetValue);
    if (panel && type == TypeOfMission::Kill) panel->UpdateMissionKillValue(CurrentMissionValue, _missionTargetValue);
    if (IsMissionComplete() && panel) panel->ShowMissionCompleted();
}

bool Map::IsMissionComplete() const {
    if (!iOSSaves::IsMissionPlay() || CurrentMissionValue < _missionTargetValue) return false;
    if (iOSSaves::Level() < _missionNextLevel) iOSSaves::SetLevel(_missionNextLevel);
    return true;
}

}  // namespace game
