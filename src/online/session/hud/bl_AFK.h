#pragma once

#include "engine/math/Vector.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// Sends a player who does nothing for a long time to the main menu, and warns him before. The host of a private match
// may rest.
class bl_AFK : public Component {
public:
    Ref<Text> afkText;
    float AFKTimeLimit = 60;  // seconds

    void Wake() override;
    void Update() override;

private:
    static bool DoesSomething();
    static bool MayRest();

    double lastInput = 0;  // game time
    bool Leaving = false;
};

}  // namespace game::TarnwickOnline
