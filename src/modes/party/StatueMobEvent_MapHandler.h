#pragma once

#include <string>

#include "engine/anim/Animator.h"
#include "engine/base/Routine.h"
#include "modes/party/StatueMobEvent_ShatteringModel.h"
#include "player/GlobalTimerDisplay.h"

namespace game {

// The parts of the statue.
class StatueMobEvent_MapStatue : public Component {
public:
    Ref<engine::Animator> Animator;  // of the monster, still stiff
    Ref<GameObject> UnlockedTextObject, TimerObject;
    Ref<ParticleSystem> ExplosionFX;
    Ref<GameObject> Fireworks;
};

// The place of the event's statue on a map. It comes to life there when the event ends, once, and is never seen again.
class StatueMobEvent_MapHandler : public Component {
public:
    static constexpr const char* STATUE_PREFAB_PATH = "Prefabs/StatueMobEvent/StatueMob_Content";

    void Initialize();
    void SetupStatue();
    void TryUnlockMob(bool onStart);
    void UnlockMob(bool onStart);  // what one sees of it
    static bool IsMobUnlocked(const std::string& mob);
    static void SaveMobUnlocked(const std::string& mob);
    static void ClearSavedData(const std::string& mob);
    void RedrawUnlockedUI(bool unlocked);
    void Remove();

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void SpawnStatue();
    Routine PlaceStatue();
    Routine ComeAlive(bool onStart);
    void OnEventEnded();

    Ref<StatueMobEvent_MapStatue> _statue;
    Ref<GlobalTimerDisplay> _globalTimerDisplay;
    Ref<StatueMobEvent_ShatteringModel> _shatteringModel;
    RoutineHandle placing;
    bool _initialized = false, _statueIsSetup = false;
};

}  // namespace game
