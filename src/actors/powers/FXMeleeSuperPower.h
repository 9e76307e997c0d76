#pragma once

#include "actors/powers/SuperPowerBase.h"

namespace game {

class AngleAndRadiusHandler;

// A blast in front of the actor that hits everyone there, or only the nearest.
class FXMeleeSuperPower : public SuperPowerBase {
public:
    Ref<AudioSource> _attackSound;
    bool _singleTarget = false;
    bool _useFinishAttackDelay = false;
    float _finishAttackDelay = 0.5f;  // seconds from the strike to the end

    void SwitchActive(bool activate, Transform* target) override;

    void Wake() override;

protected:
    void Attack() override;
    void ShowSwitched(bool on) override;

private:
    Ref<game::AngleAndRadiusHandler> AngleAndRadiusHandler;
};

}  // namespace game
