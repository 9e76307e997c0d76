#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game::Logic::StealMode {

class Brainrot;

// A spot for one figure in a base. The money that the player's figures earn waits here until he collects it.
class StealMode_Spot : public Component {
public:
    enum class SpotState {
        None,
        Free,
        GettingIncome,    // the figure stands on it
        WaitingBrainrot,  // the figure is on its way, or its owner carries it
        Stolen            // a thief carries the figure
    };

    int Id = 0;
    float IncomePerTime = 0;     // money a second
    float AccumulatedMoney = 0;  // not yet collected
    SpotState State = SpotState::Free;
    Event<> OnChangedMoney;

    game::Logic::StealMode::Brainrot* Brainrot() const { return figure.Get(); }
    bool IsOccupied() const { return Brainrot() != nullptr; }
    void SetBrainrot(game::Logic::StealMode::Brainrot* brainrot);
    void SetState(SpotState state) { State = state; }
    float GetCurrentIncomePerTime() const { return State == SpotState::GettingIncome ? IncomePerTime : 0; }
    void EarnMoney();
    void WithdrawAccumulatedMoney();

    void OnTriggerEnter(Collider& other) override { Collect(other); }
    void OnTriggerStay(Collider& other) override { Collect(other); }

private:
    void Collect(const Collider& other);

    Ref<game::Logic::StealMode::Brainrot> figure;
};

}  // namespace game::Logic::StealMode
