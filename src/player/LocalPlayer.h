#pragma once

#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/render/Camera.h"
#include "player/PlayerBody.h"
#include "weapons/HandTool.h"

namespace game {

class IGravityGun;

// The player on this device: where he is, what he sees and what he holds, the same offline and in rooms. A respawn in a
// room makes a new body, so look him up every time; the events belong to the class and outlive bodies.
//
// In a room every avatar is of this class. Only the own one answers to it; of the others ask what PlayerBody knows.
class LocalPlayer : public PlayerBody {
public:
    static LocalPlayer* Instance();  // null while there is none

    static inline Static<Event<LocalPlayer&>> OnSpawned;  // at his start, and alive again after each death
    static inline Static<Event<LocalPlayer&>> OnDied;
    static inline Static<Event<HandTool>> OnToolChanged;  // it is in his hands

    virtual Camera* Eyes() const = 0;
    virtual HandTool InHand() const = 0;
    // The first one of this kind that he has. False when he has none, or may not change now.
    virtual bool Take(HandTool tool) = 0;
    virtual IGravityGun* GravityGun() const = 0;  // also while it is not in his hands; null without one
    virtual void MoveTo(Vector3 place) = 0;
    virtual void Heal(int points) = 0;
    virtual float HitPoints() const = 0;
    virtual float MaxHitPoints() const = 0;
};

}  // namespace game
