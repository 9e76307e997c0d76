#pragma once

#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "player/PlayerBody.h"
#include "weapons/HandTool.h"

namespace game {

class IGravityGun;

// The player on this device: where he is, what he sees and what he holds, the same offline and in rooms. A respawn in a
// room makes a new body, so look him up every time; the events belong to the class and outlive bodies.
class LocalPlayer : public PlayerBody {
public:
    static LocalPlayer* Instance();  // null while there is none

    static inline Static<Event<LocalPlayer&>> OnSpawned;
    static inline Static<Event<LocalPlayer&>> OnDied;
    static inline Static<Event<HandTool>> OnToolChanged;

    virtual Camera* Eyes() const = 0;
    // By what it is: the offline inventory and the guns of a room number their places differently.
    virtual HandTool InHand() const = 0;
    virtual bool Take(HandTool tool) = 0;         // false when he has none, or may not change now
    virtual IGravityGun* GravityGun() const = 0;  // also while it is not in his hands; null without one
    virtual void MoveTo(Vector3 place) = 0;
    virtual void AllowMoving(bool on) = 0;
    virtual void Heal(int points) = 0;
};

}  // namespace game
