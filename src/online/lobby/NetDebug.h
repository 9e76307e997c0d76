#pragma once

#include <string>

#include "engine/base/Routine.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// Shows the players of a match their ping and frame rate, and the code by which friends can still join.
class NetDebug : public Component {
public:
    Ref<Text> label;

    static std::string ResolveCurrentRoomCode();  // empty if the room has none

    void OnEnable() override { StartRoutine(Redraw()); }

private:
    Routine Redraw();
};

}  // namespace game::TarnwickOnline
