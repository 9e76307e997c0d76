#pragma once

#include "engine/base/Component.h"

namespace game::DraxumCOnline::Orvennic {

// One barrel of a weapon.
class WeaponUnit : public Component {
public:
    virtual void StartTriggering() {}  // for as long as the trigger is held
    virtual void StopTriggering() {}
    virtual bool CanTrigger() const { return true; }
    virtual void TriggerOnce() {}

    virtual float Speed() const { return 0; }  // speed of the shots, metres a second
    virtual float Range() const { return 0; }  // metres
    virtual void Aim(Vector3) {}
    virtual void ClearAim() {}
};

}  // namespace game::DraxumCOnline::Orvennic
