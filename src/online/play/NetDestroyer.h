#pragma once

#include "engine/base/Routine.h"
#include "engine/net/NetworkView.h"

namespace game::TarnwickOnline {

// Removes its object from the room after a while.
class NetDestroyer : public NetworkComponent {
public:
    float _destroyDelay = 5;  // seconds

    void Start() override { StartRoutine(DestroyLater()); }

private:
    Routine DestroyLater();
};

}  // namespace game::TarnwickOnline
