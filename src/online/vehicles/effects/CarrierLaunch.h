#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/math/Curve.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"

namespace game::TarnwickOnline {

// Launches a ship out of the hangar of its carrier. It runs on the pilot's device; the others see the ship fly.
class CarrierLaunch : public Component {
public:
    Ref<Body> startingLaunchVehicle;
    bool launchOnStart = false;
    // Walls that block the way out, and are off until the first ship has left.
    std::vector<Ref<Collider>> carrierColliders;
    Ref<Transform> launchStart, launchEnd;
    float launchTime = 3;  // seconds
    // Curves over the time of the launch, from 0 to 1.
    Curve launchCurve{{0, 0, 0, 0}, {1, 1, 2, 2}};    // part of the way that the ship has covered
    Curve throttleCurve = Curve::Linear(0, 0, 1, 1);  // power of the engines
    Ref<AudioSource> launchAudio;
    float launchAudioDelay = 2;  // seconds

    Event<Body&> onLaunching;  // the ship stands at the start
    Event<float> onThrottle;   // 0 to 1
    Event<Body&> onLaunched;   // the ship flies by itself

    // Does nothing while another ship is being launched.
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
