#pragma once

#include "online/play/CustomGun.h"

namespace game {

class Pool;

namespace TarnwickOnline {

// The missile launcher of a player in a room. He alone sees the missile that he steers; its blast is for all.
class Stinger : public CustomGun {
public:
    Ref<Pool> pool;
    Ref<AudioSource> fireSound;
    float damage = 250;

    static Stinger& Build(GameObject& gun);

    void OnFireDown() override;
};

}  // namespace TarnwickOnline

}  // namespace game
