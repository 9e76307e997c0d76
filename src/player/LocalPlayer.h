#pragma once

#include <limits>

#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/render/Camera.h"
#include "player/PlayerBody.h"
#include "player/PlayerControls.h"
#include "weapons/HandTool.h"

namespace game {

class IGravityGun;

// The player on this device: where he is, what he sees, what he holds and what he is told to do, the same offline and
// in rooms. Whoever means him asks here. A respawn in a room makes a new body, so look him up every time; the events
// belong to the class and outlive bodies.
//
// In a room every avatar is of this class. Only the own one answers to it; of the others ask what PlayerBody knows.
class LocalPlayer : public PlayerBody, public virtual PlayerControls {
public:
    static LocalPlayer* Instance();  // null while there is none, as in a room before he comes and after his death
    // Whether this is a part of him, such as the collider that a zone has met.
    static bool Is(const Component& touched);

    static inline Static<Event<LocalPlayer&>> OnSpawned;  // at his start, and alive again after each death
    static inline Static<Event<LocalPlayer&>> OnDied;
    static inline Static<Event<HandTool>> OnToolChanged;  // it is in his hands
    // After his death he has pressed the button to go on. In a room he has no body then; who makes them hears it.
    static inline Static<Event<>> OnRespawnAsked;

    // --- What places tell him ---
    float defaultMaxUnitHeight = std::numeric_limits<float>::max();
    float maxUnitHeight = std::numeric_limits<float>::max();  // free height above him: what is higher doesn't follow
    bool DiedFromFall = false;                                // he cannot go on where he died

    virtual Camera* Eyes() const = 0;
    virtual HandTool InHand() const = 0;
    // The first one of this kind that he has. False when he has none, or may not change now.
    virtual bool Take(HandTool tool) = 0;
    virtual IGravityGun* GravityGun() const = 0;          // also while it is not in his hands; null without one
    virtual void MoveTo(Vector3 place) = 0;               // without sweeping through what lies between
    virtual void LookAlong(Quaternion view) = 0;          // turns his body and his eyes; he stays upright
    void TurnTo(float yaw);                               // his view stays as steep as it is
    virtual Vector3 Velocity() const = 0;                 // metres a second
    virtual void ApplyVelocity(Vector3 newVelocity) = 0;  // he is thrown, or stopped with a zero velocity
    virtual void Heal(int points) = 0;
    virtual float HitPoints() const = 0;
    virtual float MaxHitPoints() const = 0;
};

}  // namespace game
