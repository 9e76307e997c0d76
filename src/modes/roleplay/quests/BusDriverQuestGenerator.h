#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

class CarEnterTrigger;

// Belongs to a bus. Offers its driver jobs for as long as he sits in it.
class BusDriverQuestGenerator : public Component {
public:
    Ref<CarEnterTrigger> _carEnterTrigger;
    bool _isPlayerInBus = false;  // the local player drives it

    void OnPlayerEnteredCar();
    void OnPlayerExitedCar();  // also called when the player was thrown out or has died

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
