#pragma once

#include "engine/base/Component.h"

namespace game {

class InteractableGravyObject;

namespace TarnwickOnline {

// The gravity gun of a player in a room.
class WeaponGravyGun : public Component {
public:
    Ref<InteractableGravyObject> interactableGravyObject;  // what it holds
    bool buildingMode = false;

    virtual void SwitchBuildingMode(bool on) { buildingMode = on; }
};

}  // namespace TarnwickOnline

}  // namespace game
