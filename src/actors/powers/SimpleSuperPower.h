#pragma once

#include "actors/powers/SuperPowerBase.h"

namespace game {

class AngleAndRadiusHandler;

// One blast at all that stands before the actor.
class SimpleSuperPower : public SuperPowerBase {
public:
    Ref<GameObject> strikeFx;  // starts anew at each strike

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
