#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game {

// The player's foot: pushes what stands right in front of him.
class PlayerKick : public Component {
public:
    static PlayerKick* Instance() { return instance->Get(); }

    float reach = 2;  // metres
    float force = 30;

    void Kick();

    void Wake() override { instance = Ref<PlayerKick>(this); }

private:
    static inline Static<Ref<PlayerKick>> instance;
};

}  // namespace game
