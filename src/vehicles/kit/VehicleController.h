#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/math/Geometry.h"
#include "engine/physics/Body.h"

namespace engine {
class Renderer;
}

namespace game::Trundor {

class Wheel;

// Anything on wheels that physics moves: its body, its wheels, its size, how fast it goes and which way.
//
// This folder is the kit itself. It knows nothing of players, rooms and weapons, because two sets of vehicles stand on
// it: those of the game (Trundor, in the folder above) and those of scenes where every device simulates for itself
// (TrundorCOnline, in online/vehicles/kit). What the sets do differently are hooks.
class VehicleController : public Component {
public:
    std::string VehicleName;         // name of the vehicle's template, by which the scene controller finds it
    std::vector<Ref<Wheel>> Wheels;  // a two-wheeler has first the front one, then the rear one
    Ref<Transform> COM;              // centre of mass, a child object; null: that of the colliders
    std::vector<Ref<Renderer>> BaseViews;
    Ref<Transform> cameraPivot, FirstPersonCameraPos;
    Vector3 camOffset;
    float maxCamVelocity = 0.2f;     // metres a second below which the camera counts the vehicle as standing
    bool UseTrails = true;           // the tyres leave marks
    bool UseAngularVelocity = true;  // the car is helped round bends, see Car::HelpAngularVelocity
    bool _useCustomSize = false;     // the two values below replace the size of the model
    float _customSize = 0;
    engine::Bounds _customBounds;

    Event<VehicleController&, Collision> CollisionAction;      // a contact began
    Event<VehicleController&, Collision> CollisionStayAction;  // in each step in which the two slide on each other
    Event<> ResetVehicleAction;

    Ref<Body> RB;
    engine::Bounds Bounds;   // centre in the vehicle's own coordinates, extents as if it stood unturned
    float Size = 0;          // metres, the longest side
    float CurrentSpeed = 0;  // metres a second
    // Degrees from the vehicle's heading to its direction of movement, -180 to 180, positive to the right.
    float VelocityAngle = 0;

    float SpeedInHour() const;     // kilometres or miles an hour, as the settings say
    int VehicleDirection() const;  // 1 forwards, -1 backwards, 0 at rest

    virtual void ResetVehicle();  // puts the vehicle upright and still, two metres higher
    virtual void UpdateSize();    // call it after the model has changed

    // --- What the two sets of vehicles do differently ---
    virtual bool IsSimulatedHere() const { return true; }
    virtual bool VehicleIsVisible();  // to any camera; checked at most twice a second
    virtual bool VehicleIsGrounded() const;
    // Whether the vehicle passes through a friend with his feet at this place. True if he stands on the vehicle.
    virtual bool LetsFriendPass(Vector3 feet) const;
    virtual bool Skids(const Wheel& wheel) const;  // the wheel slides so much that it smokes and leaves a mark

    void Wake() override;
    void PhysicsStep() override;  // measures speed and direction
    void OnCollisionEnter(const Collision& collision) override;
    void OnCollisionStay(const Collision& collision) override;

private:
    double lastCheckVisibleTime = -1;
    bool visible = false;
};

}  // namespace game::Trundor
