#pragma once

#include "engine/base/GameObject.h"
#include "engine/math/Geometry.h"

namespace game {

class CarExplosion;
struct Handling;
namespace Trundor {
class Car;
class Wheel;
}  // namespace Trundor

// Parts that the builders of cars, craft and tanks share.

// Adds a sprung wheel above the visible wheel `view`. It carries `load` kilograms.
Trundor::Wheel& AddWheel(Transform& view, GameObject& root, const Handling& handling, float load);
// Lets the car pull trailers, which are hooked up at its part "Hitch". Without that part the car can't pull any.
void AddHitch(Trundor::Car& car);
// Lets the visible body lean, with everything that lies in it; wheels and colliders stay upright.
void AddLean(GameObject& root, float tilt = 2.5f);
// Adds the zone where players get in. They get out on the left.
void AddDoor(GameObject& root, const Bounds& bounds);
// Adds the camera for passengers, behind the vehicle and switched off.
void AddPassengerView(GameObject& root, const Bounds& bounds);
// Adds a figure that sits on the part "Seat", switched off; returns null without that part. The first figure has its
// hands on the steering wheel.
GameObject* AddRider(GameObject& root);
// Adds the wreck: copies of the parts that the vehicle has now, burnt black. Activating it makes them fly apart.
CarExplosion& AddWreck(GameObject& root);
// Adds flames, and the steam when they go out; switched off.
GameObject& AddFlames(GameObject& root, const Bounds& bounds);

// Adds dents, doors that come off, and an engine, panes and lamps that break. Call it when the car has all its other
// parts.
void AddDamage(Trundor::Car& car, const Bounds& bounds);

}  // namespace game
