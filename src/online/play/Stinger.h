#pragma once

#include "online/play/CustomGun.h"

namespace game {

class Pool;

namespace TarnwickOnline {

// The missile launcher of a player in a room. His own device does the damage of the blast; the others see a
// SeenMissile.
class Stinger : public CustomGun {
public:
    Ref<Pool> pool;
    float damage = 250;

    static Stinger& Build(GameObject& gun);

    void OnFireDown() override;
};

}  // namespace TarnwickOnline

}  // namespace game
