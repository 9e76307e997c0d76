#pragma once

#include <string>

#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// Shows how many players are in the room and, where that counts, how much this device's player has spawned. In the
// role-play city it shows his role instead.
class NetLimitsDrawer : public Component {
public:
    Ref<Text> _label;

    void Update() override;

private:
    static std::string Describe();

    double redrawAt = 0;  // real time
};

}  // namespace game::TarnwickOnline
