#pragma once

#include "engine/base/GameObject.h"
#include "engine/math/Color.h"

// What all shots look like, offline and in rooms.
namespace game {

void AddStreak(GameObject& shot);  // as it flies
// A dark spot on the surface that the object lies on and looks away from.
void AddBulletHole(GameObject& mark, Color color, float size = 0.1f);

}  // namespace game
