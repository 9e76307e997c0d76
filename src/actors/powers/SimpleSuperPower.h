#pragma once

#include "actors/powers/SuperPowerBase.h"

namespace game {

class AngleAndRadiusHandler;

// A single blast that hits everyone in front of the actor.
class SimpleSuperPower : public SuperPowerBase {
public:
    Ref<GameObject> strikeFx;  // restarts at each strike

    void SwitchActive(bool activate, Transform* target) override;

    void Wake() override;

    static MethodTable Methods();

protected:
    void Attack() override;

private:
    void ActivateStrikeFx(int id);

    Ref<game::AngleAndRadiusHandler> AngleAndRadiusHandler;
};

}  // namespace game
