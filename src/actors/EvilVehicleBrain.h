#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Methods.h"

namespace game {

class CarEnterTrigger;
class InteractableGravyObject;
namespace Trundor {
class CarController;
}

// Lets a car hunt the player by itself, once it is made evil. It plans the way and turns the body; the engine does what
// it says. Any car that has one knocks over what it drives into.
class EvilVehicleBrain : public Component {
public:
    // --- Designer's values ---
    float rotatingSpeed = 3;                      // the share of the turn that it makes in a second
    std::vector<Ref<GameObject>> evilModeLights;  // shown while it is evil
    float waitToBackGear = 2.5f;                  // seconds of standing before it reverses
    float distToCheckCollison = 1.8f;             // metres from its middle to its front and its rear
    float checkBoxSize = 1.6f;                    // metres, of what it strikes there
    float collisionForce = 8;                     // how hard

    bool evilMode = false;   // for good
    bool tempBlock = false;  // it cannot be made evil now

    // What the engine reads.
    bool braking = false, backGear = false;

    void MakeEvil() { evilMode = true; }  // on all devices: whoever has the car drives it

    void Start() override;
    void Update() override;

    static MethodTable Methods() {
        return Component::Methods().With({{"MakeEvil", &EvilVehicleBrain::MakeEvil, Caller::Anybody}});
    }

private:
    Ref<Transform> FindPrey() const;
    void TurnEvil();
    void Hunt();
    void Steer(Vector3 goal);
    void ChooseGear();
    std::vector<Vector3> FindPath(Vector3 start, Vector3 end);
    void Plan();
    void KnockOver();
    void StrikePlayer();
    Routine Rest(bool EvilVehicleBrain::*flag, float seconds);

    Ref<Transform> target;
    std::vector<Vector3> pathPoints;
    Vector3 currentPoint;
    float totalDistance = 0, backGearWait = 0;
    double detourEnd = 0;  // until then it keeps to the way that it has planned
    bool oneTime = false, blockHit = false, justStruck = false;
    std::vector<Ref<InteractableGravyObject>> struckThings;  // a moment ago
    Ref<Body> RB;
    Ref<CarEnterTrigger> enterTrigger;
    float size = 2;       // metres
    double nextLook = 0;  // for what it meets
};

}  // namespace game
