#pragma once

#include "engine/base/Routine.h"
#include "engine/ui/Text.h"
#include "modes/party/steal/StealMode_SpotsGroup.h"

namespace game::Logic::StealMode {

// The pad that closes a base with bars for a minute, when its owner steps on it.
class SAB_CageController : public Component {
public:
    static constexpr int LOCK_TIMER = 60;  // seconds, as shown

    bool _isPlayerBase = false;
    Ref<Text> _buttonText;
    Ref<GameObject> _cage;       // the bars
    Ref<Transform> TargetPoint;  // where a bot walks to lock its base
    bool Locked = false;

    void LockCage();
    void UnlockCage();
    void PrepareCage();  // the player passes through his own bars

    void Wake() override;
    void Start() override;
    void OnTriggerEnter(Collider& other) override;  // standing there doesn't lock it again

private:
    Routine Coroutine_LockLogic();
    void WriteTime();

    int _timer = 0;
    Ref<StealMode_SpotsGroup> _mySpots;
};

}  // namespace game::Logic::StealMode
