#pragma once

#include <limits>

#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/render/Camera.h"
#include "player/PlayerBody.h"
#include "weapons/HandTool.h"
#include "weapons/PlayerControls.h"

namespace game {

class IGravityGun;

// The player on this device, offline and in rooms: where he is, what he sees and what he holds. In a room he gets a new
// body after each death, so call Instance() every time instead of keeping the result. The events are static and outlive
// his bodies.
//
// In a room the avatars of other players are objects of this class, too. For those only the functions of PlayerBody
// have a meaning.
class LocalPlayer : public PlayerBody, public virtual PlayerControls {
public:
    static LocalPlayer* Instance();  // null before he has entered a room and between his death and his next body
    // Whether this is a part of him, such as the collider that a zone has met.
    static bool Is(const Component& touched);

    static inline Static<Event<LocalPlayer&>> OnSpawned;  // at the start, and when he is alive again after a death
    static inline Static<Event<LocalPlayer&>> OnDied;
    static inline Static<Event<HandTool>> OnToolChanged;  // the tool that he holds from now on
    // He has pressed the button that follows his death. In a room this makes his next body.
    static inline Static<Event<>> OnRespawnAsked;

    // --- Set by the place where he is ---
    float defaultMaxUnitHeight = std::numeric_limits<float>::max();
    float maxUnitHeight = std::numeric_limits<float>::max();  // metres: monsters that are taller cannot follow him here
    bool DiedFromFall = false;                                // he must not come back to life where he died

    virtual Camera* Eyes() const = 0;
    virtual HandTool InHand() const = 0;
    // Takes the first tool of this kind that he has into his hands. False if he has none, or may not change tools now.
    virtual bool Take(HandTool tool) = 0;
    virtual IGravityGun* GravityGun() const = 0;          // also while he holds something else; null if he has none
    virtual void MoveTo(Vector3 place) = 0;               // at once, without touching what lies between
    virtual void LookAlong(Quaternion view) = 0;          // turns his body and his eyes; he stays upright
    void TurnTo(float yaw);                               // degrees; he goes on looking as far up or down as before
    virtual Vector3 Velocity() const = 0;                 // metres a second
    virtual void ApplyVelocity(Vector3 newVelocity) = 0;  // throws him; a zero velocity stops him
    virtual void Heal(int points) = 0;
    virtual float HitPoints() const = 0;
    virtual float MaxHitPoints() const = 0;
};

}  // namespace game
