#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

// A stop for buses. It faces the road; passengers wait behind it.
class BusStopPoint : public Component {
public:
    Ref<GameObject> _fx;  // mark that shows the driver where to stop

    void ShowTargetFx() { SwitchFx(true); }
    void HideTargetFx() { SwitchFx(false); }

private:
    void SwitchFx(bool shown) {
        if (_fx) _fx->SetActive(shown);
    }
};

// A route for buses, on an object with the tag "BusRoute".
class BusRoute : public Component {
public:
    std::vector<Ref<BusStopPoint>> BusStopPoints;  // in the order of the route
};

}  // namespace game
