#pragma once

#include "engine/base/Routine.h"
#include "engine/physics/Collider.h"

namespace game {

// A door of a bought house. It opens by itself for every player who comes near, on all devices alike.
class HouseDoor : public Component {
public:
    Ref<Collider> leaf;

    void Serve() { StartRoutine(Watch()); }  // from now on

private:
    Routine Watch();
    bool IsAnybodyNear() const;
};

}  // namespace game
