#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game {

// Blows up the missile that the player steers.
class MissileExplosiveButton : public Component {
public:
    Event<Vector3> OnClick;  // with the direction of the blast

    void Click() { OnClick(Vector3::Up); }
};

}  // namespace game
