#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game {

// The button that blows up the missile that the player is steering.
class MissileExplosiveButton : public Component {
public:
    Event<Vector3> OnClick;  // with the direction of the blast

    void Click() { OnClick(Vector3::Up); }
};

}  // namespace game
