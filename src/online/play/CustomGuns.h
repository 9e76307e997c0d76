#pragma once

#include "engine/base/Component.h"

// What makes a gun of a player in a room a hand tool. The spawn panel finds the guns by these.
namespace game {

class SprayPaintOnline : public Component {};

namespace TarnwickOnline {
class FlameThrower : public Component {};
class WeaponPortalGun : public Component {};
}  // namespace TarnwickOnline

}  // namespace game
