#pragma once

#include "engine/base/Component.h"
#include "engine/render/Camera.h"

namespace game {

// The gun on a vehicle, and what its gunner sees.
class Car_Turret : public Component {
public:
    Ref<Camera> MyCamera;
    bool Active = false;

    void Activate(int playerId);  // the gunner's avatar; offline 0

    void Wake() override;

private:
    void Leave(bool out);
};

}  // namespace game
