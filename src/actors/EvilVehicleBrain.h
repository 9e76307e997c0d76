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

// Makes a car hunt the player by itself once it is evil. It plans the way, turns the body and tells the engine when to
// brake or reverse. Vehicles that aren't evil knock over what they drive into, too.
class EvilVehicleBrain : public Component {
public:
    // --- Designer's values ---
    float rotatingSpeed = 3;                      // share of the remaining turn that the car makes in a second
    std::vector<Ref<GameObject>> evilModeLights;  // shown while the car is evil
    float waitToBackGear = 2.5f;                  // seconds for which the car stands before it reverses
    // Metres from the car's position to the places in front and behind where it knocks things over.
    float distToCheckCollison = 1.8f;
    float checkBoxSize = 1.6f;  // metres, size of these places
    float midpoint = 0;         // metres from the car's position forwards to its middle
    float collisionForce = 8;   // factor for the push

    bool evilMode = false;   // the car is evil, and stays so
    bool tempBlock = false;  // the vehicle cannot be made evil: it has no wheels, or only two

    // Read by the engine.
    bool braking = false, backGear = false;
    bool HasPrey() const { return bool(target); }

    void MakeEvil() { evilMode = true; }  // called on all devices; the one that controls the car drives it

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
    bool IsCarried() const;
    void KnockOver();
    void StrikePlayer();
    Routine Rest(bool EvilVehicleBrain::*flag, float seconds);

    Ref<Transform> target;
    std::vector<Vector3> pathPoints;
    Vector3 currentPoint;
    float totalDistance = 0, backGearWait = 0;
    double detourEnd = 0;  // game time until which the car keeps to the planned way
    bool oneTime = false, blockHit = false, justStruck = false;
    std::vector<Ref<InteractableGravyObject>> struckThings;  // things that were struck in the last 2 seconds
    Ref<Body> RB;
    Ref<CarEnterTrigger> enterTrigger;
    float size = 2;       // metres
    double nextLook = 0;  // game time of the next look for things to knock over
};

}  // namespace game
