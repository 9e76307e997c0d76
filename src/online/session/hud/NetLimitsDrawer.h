#pragma once

#include <string>

#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// Tells how many players are in the room, and how much the own one has spawned where that counts. In the role-play city
// it tells what he is instead.
class NetLimitsDrawer : public Component {
public:
    Ref<Text> _label;

    void Update() override;

private:
    static std::string Describe();

    double redrawAt = 0;  // real time
};

}  // namespace game::TarnwickOnline
