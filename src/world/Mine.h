#pragma once

#include "engine/physics/RaycastHit.h"
#include "world/Bomb.h"

namespace game {

// Counts down from the moment when it is placed: blinks and beeps, faster near the end, gives a long beep and explodes.
// In a room the device that controls the mine counts. If another one takes it over, it counts from the beginning.
class Mine : public Bomb {
public:
    float secondsBeforeDetonation = 5;  // in whole seconds; with 1.5 or less it never goes off by itself
    Ref<GameObject> glowFx;
    Ref<AudioSource> beepSound;
    Ref<GameObject> longBeepSound;

    // Sticks the mine to a surface. It moves with the thing that it sits on, and does not push that away.
    void StickTo(const RaycastHit& place);

    void PhysicsStep() override;

    static MethodTable Methods();

protected:
    Routine StartUp() override;

private:
    enum class SoundType { ShortBeep, LongBeep };

    Routine CountForRoom();
    void PlaySound(SoundType sound);
    void SitOn(int view);
    void PassGround(bool pass) const;
    void FollowCarrier();
    RaycastHit FindSurface() const;
    Routine Blink();
    Routine LongBeep();

    bool longBeep = false;
    Ref<Collider> stuckTo;
    Ref<Transform> carrier;  // in rooms, the object that the mine sticks to without being its child
    Pose onCarrier;
    bool isCarried = false;
};

}  // namespace game
