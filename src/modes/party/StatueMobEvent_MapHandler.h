#pragma once

#include <string>

#include "engine/anim/Animator.h"
#include "engine/base/Routine.h"
#include "modes/party/StatueMobEvent_ShatteringModel.h"
#include "player/GlobalTimerDisplay.h"

namespace game {

// References to the parts of the statue.
class StatueMobEvent_MapStatue : public Component {
public:
    Ref<engine::Animator> Animator;  // the monster's; disabled until the statue comes to life
    Ref<GameObject> UnlockedTextObject, TimerObject;
    Ref<ParticleSystem> ExplosionFX;
    Ref<GameObject> Fireworks;
};

// The place of the event's statue on a map. The statue comes to life once, when the event ends, and is gone at the next
// visit.
class StatueMobEvent_MapHandler : public Component {
public:
    static constexpr const char* STATUE_PREFAB_PATH = "Prefabs/StatueMobEvent/StatueMob_Content";

    void Initialize();
    void SetupStatue();
    void TryUnlockMob(bool onStart);
    void UnlockMob(bool onStart);  // plays the effects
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
