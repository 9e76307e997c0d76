#pragma once

#include "engine/base/Routine.h"
#include "engine/physics/Collider.h"

namespace game {

// A door of a bought house. It opens by itself when any player comes near, on each device.
class HouseDoor : public Component {
public:
    Ref<Collider> leaf;

    void Serve() { StartRoutine(Watch()); }  // begins to watch for players
    bool IsBarredBy(const GameObject& thing) const;

private:
    Routine Watch();
    bool IsAnybodyNear() const;
};

}  // namespace game
