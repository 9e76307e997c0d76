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

// What the builders of cars, craft and tanks give to all of them.

// The sprung wheel above a visible one, for so many kilograms.
Trundor::Wheel& AddWheel(Transform& view, GameObject& root, const Handling& handling, float load);
// Trailers are hooked up at the part "Hitch"; without one the car pulls none.
void AddHitch(Trundor::Car& car);
// What one sees of it leans, with all that lies in it; wheels and solids stay.
void AddLean(GameObject& root, float tilt = 2.5f);
// Where one gets in, and out on the left.
void AddDoor(GameObject& root, const Bounds& bounds);
// What passengers see from behind it; switched off.
void AddPassengerView(GameObject& root, const Bounds& bounds);
// Whoever sits on the part "Seat"; null without one. He is switched off. The first one has his hands on the wheel.
GameObject* AddRider(GameObject& root);
// What flies about when it bursts: the parts that it has now, burnt black. Switching it on does it.
CarExplosion& AddWreck(GameObject& root);
// Flames, and the steam when they go out; switched off.
GameObject& AddFlames(GameObject& root, const Bounds& bounds);

// Dents, doors that come off, and an engine, panes and lamps that break. Everything else it has must be there.
void AddDamage(Trundor::Car& car, const Bounds& bounds);

}  // namespace game
