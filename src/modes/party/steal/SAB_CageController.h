#pragma once

#include "engine/base/Routine.h"
#include "engine/ui/Text.h"
#include "modes/party/steal/StealMode_SpotsGroup.h"

namespace game::Logic::StealMode {

// A pad in a base. When the owner steps on it, bars close the base for a minute.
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
    void PrepareCage();  // lets the player pass through the bars of his own base

    void Wake() override;
    void Start() override;
    // Locks the base when its owner steps on the pad. Standing there doesn't lock it again.
    void OnTriggerEnter(Collider& other) override;

private:
    Routine Coroutine_LockLogic();
    void WriteTime();

    int _timer = 0;
    Ref<StealMode_SpotsGroup> _mySpots;
};

}  // namespace game::Logic::StealMode
