#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/math/Curve.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"

namespace game::TarnwickOnline {

// Shoots a ship out of the hangar of its carrier. It runs on the device of the pilot; the others see the ship fly.
class CarrierLaunch : public Component {
public:
    Ref<Body> startingLaunchVehicle;
    bool launchOnStart = false;
    std::vector<Ref<Collider>> carrierColliders;  // off until the first ship is out: what the way out leads through
    Ref<Transform> launchStart, launchEnd;
    float launchTime = 3;  // seconds
    // Over 0 to 1, the time of the launch.
    Curve launchCurve{{0, 0, 0, 0}, {1, 1, 2, 2}};    // part of the way: faster and faster
    Curve throttleCurve = Curve::Linear(0, 0, 1, 1);  // how much the engines burn
    Ref<AudioSource> launchAudio;
    float launchAudioDelay = 2;  // seconds

    Event<Body&> onLaunching;  // it stands at the start, and its pilot waits
    Event<float> onThrottle;   // 0 to 1
    Event<Body&> onLaunched;   // it flies by itself

    // One at a time; asked for another one meanwhile it does nothing.
    void Launch(Body& vehicle);
    bool IsLaunching() const { return bool(launched); }

    void Wake() override;
    void Start() override;
    void PhysicsStep() override;

private:
    void Release();

    Ref<Body> launched;
    double startTime = 0;
    Vector3 lastPosition;
    float speed = 0;  // metres a second
};

}  // namespace game::TarnwickOnline
