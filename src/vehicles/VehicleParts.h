#pragma once

#include "engine/base/GameObject.h"
#include "engine/math/Geometry.h"

namespace game {

class CarExplosion;
namespace Trundor {
class Car;
}

// What the builders of cars, craft and tanks give to all of them.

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
