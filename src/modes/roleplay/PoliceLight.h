#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

// The blue lights of a police car.
class PoliceLight : public Component {
public:
    std::vector<Ref<GameObject>> lights;
    bool isActive = false;

    void SwitchActive(bool on);

    static MethodTable Methods();
};

}  // namespace game
