#pragma once

#include "engine/base/GameObject.h"
#include "engine/math/Color.h"

// The looks of all shots, offline and in rooms.
namespace game {

void AddStreak(GameObject& shot);  // the bright line of a flying shot
// Adds a dark spot. The object must lie on the surface and look away from it.
void AddBulletHole(GameObject& mark, Color color, float size = 0.1f);

}  // namespace game
