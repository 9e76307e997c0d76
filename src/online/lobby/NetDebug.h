#pragma once

#include <string>

#include "engine/base/Routine.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// Tells the players of a match how their line is, and the code by which friends can still come.
class NetDebug : public Component {
public:
    Ref<Text> label;

    static std::string ResolveCurrentRoomCode();  // empty: the room has none

    void OnEnable() override { StartRoutine(Redraw()); }

private:
    Routine Redraw();
};

}  // namespace game::TarnwickOnline
