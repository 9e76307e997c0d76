#pragma once

#include "engine/base/Ref.h"
#include "engine/platform/Device.h"
#include "support/TestWorld.h"

namespace game::Ombrevo::Kestrune {
class Character;
class Movement;
class Weapon;
enum class WeaponType;
}  // namespace game::Ombrevo::Kestrune

// The play scene with the real player on a large floor.
class PlayerScene : public TestWorld {
public:
    using Character = game::Ombrevo::Kestrune::Character;
    using Weapon = game::Ombrevo::Kestrune::Weapon;

    explicit PlayerScene(engine::DeviceKind device = engine::DeviceKind::Computer);

    Character& player;
    game::Ombrevo::Kestrune::Movement& movement;

    void HoldFire(bool on);  // presses the fire button, or releases it
    // Puts a weapon into the player's hands and waits until he holds it.
    Weapon& Take(game::Ombrevo::Kestrune::WeaponType type);
    // Adds a box of scenery that doesn't move.
    engine::GameObject& AddWall(engine::Vector3 center, engine::Vector3 size);
};
