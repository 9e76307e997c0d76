#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

// Where buses stop. It looks at the road; who waits stands behind it.
class BusStopPoint : public Component {
public:
    Ref<GameObject> _fx;  // shows the driver where

    void ShowTargetFx() { SwitchFx(true); }
    void HideTargetFx() { SwitchFx(false); }

private:
    void SwitchFx(bool shown) {
        if (_fx) _fx->SetActive(shown);
    }
};

// A round for buses, on an object tagged "BusRoute".
class BusRoute : public Component {
public:
    std::vector<Ref<BusStopPoint>> BusStopPoints;  // in their order
};

}  // namespace game
