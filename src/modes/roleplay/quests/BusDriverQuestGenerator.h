#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

class CarEnterTrigger;

// On a bus: offers its driver rounds for as long as he sits in it.
class BusDriverQuestGenerator : public Component {
public:
    Ref<CarEnterTrigger> _carEnterTrigger;
    bool _isPlayerInBus = false;  // the player of this device

    void OnPlayerEnteredCar();
    void OnPlayerExitedCar();  // also when he was thrown out, or is dead

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnOutFromCar(bool out) {
        if (out) OnPlayerExitedCar();
    }
    void StartOfferingQuestCoroutine();
    void StopOfferingQuestCoroutine() { StopRoutine(_offeringQuestCoroutine); }
    Routine OfferQuests();

    RoutineHandle _offeringQuestCoroutine;
};

}  // namespace game
