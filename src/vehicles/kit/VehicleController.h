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
    std::string VehicleName;         // by which the scene controller finds its template
    std::vector<Ref<Wheel>> Wheels;  // of a two-wheeler first the front one, then the rear one
    Ref<Transform> COM;              // centre of mass, a child; without it that of the colliders
    std::vector<Ref<Renderer>> BaseViews;
    Ref<Transform> cameraPivot, FirstPersonCameraPos;
    Vector3 camOffset;
    float maxCamVelocity = 0.2f;     // metres a second below which the camera takes it to stand
    bool UseTrails = true;           // its tyres leave marks
    bool UseAngularVelocity = true;  // it is helped round bends, see Car::HelpAngularVelocity
    bool _useCustomSize = false;     // the two below count instead of its looks
    float _customSize = 0;
    engine::Bounds _customBounds;

    Event<VehicleController&, Collision> CollisionAction;      // a contact began
    Event<VehicleController&, Collision> CollisionStayAction;  // in every physics step while it lasts
    Event<> ResetVehicleAction;

    Ref<Body> RB;
    engine::Bounds Bounds;    // centre in its own coordinates, extents as it stands unturned
    float Size = 0;           // metres, the longest side
    float CurrentSpeed = 0;   // metres a second
    float VelocityAngle = 0;  // degrees from its heading to its way, -180 to 180, positive when it goes to the right

    float SpeedInHour() const;     // kilometres or miles, as the settings say
    int VehicleDirection() const;  // 1 forwards, -1 backwards, 0 at rest

    virtual void ResetVehicle();  // puts it upright and still, two metres higher
    virtual void UpdateSize();    // after its looks have changed

    // --- Where the sets differ ---
    virtual bool IsSimulatedHere() const { return true; }
    virtual bool VehicleIsVisible();  // to any camera; looked up at most twice a second
    virtual bool VehicleIsGrounded() const;
    virtual bool Skids(const Wheel& wheel) const;  // so much that it smokes and leaves a mark

    void Wake() override;
    void PhysicsStep() override;  // measures speed and way
    void OnCollisionEnter(const Collision& collision) override;
    void OnCollisionStay(const Collision& collision) override;

private:
    double lastCheckVisibleTime = -1;
    bool visible = false;
};

}  // namespace game::Trundor
