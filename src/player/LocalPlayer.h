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

// The player on this device, offline and in rooms: place, view and what the player holds. In a room the player gets a
// new body after each death, so call Instance() every time instead of keeping the result. The events are static and
// outlive the bodies.
//
// In a room the avatars of other players are objects of this class, too. For those only the functions of PlayerBody
// have a meaning.
class LocalPlayer : public PlayerBody, public virtual PlayerControls {
public:
    static LocalPlayer* Instance();  // null before the player enters a room, and between a death and the next body
    // Whether the component belongs to the player's body, such as a collider that a zone has met.
    static bool Is(const Component& touched);

    static inline Static<Event<LocalPlayer&>> OnSpawned;  // at the start, and when the player lives again after a death
    static inline Static<Event<LocalPlayer&>> OnDied;
    static inline Static<Event<HandTool>> OnToolChanged;  // with the tool that the player holds from now on
    // The player has pressed the button that follows a death. In a room this makes the next body.
    static inline Static<Event<>> OnRespawnAsked;

    // --- Set by the zone in which the player is ---
    float defaultMaxUnitHeight = std::numeric_limits<float>::max();
    float maxUnitHeight = std::numeric_limits<float>::max();  // metres: taller monsters cannot follow the player here
    bool DiedFromFall = false;  // the player must not come back to life at the place of death

    virtual Camera* Eyes() const = 0;
    virtual HandTool InHand() const = 0;
    // Takes the first tool of this kind into the player's hands, also in the middle of a reload. Returns false if there
    // is none, or if the player can't hold anything now, as in a vehicle.
    virtual bool Take(HandTool tool) = 0;
    virtual IGravityGun* GravityGun() const = 0;  // also while the player holds another tool; null if there is none
    virtual void MoveTo(Vector3 place) = 0;       // at once, without touching anything on the way
    virtual void LookAlong(Quaternion view) = 0;  // turns the body and the eyes; the body stays upright
    void TurnTo(float yaw);                       // in degrees; the player goes on looking as far up or down as before
    virtual Vector3 Velocity() const = 0;         // metres a second
    virtual void ApplyVelocity(Vector3 newVelocity) = 0;  // throws the player; a zero velocity stops all motion
    virtual void Heal(int points) = 0;
    virtual float HitPoints() const = 0;
    virtual float MaxHitPoints() const = 0;
};

}  // namespace game
