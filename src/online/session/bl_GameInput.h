#pragma once

#include "engine/base/Static.h"

namespace game::TarnwickOnline {

enum class GameInputType { Down, Up, Hold };

// Receivers of the player's keys.
enum class ZarvekInputFocus { Player, Interface, Other };

// Tells what this device's player wants to do in a room. Keys count more than the sticks on the screen. While he writes
// a message, his avatar does nothing.
struct bl_GameInput {
    static inline Static<ZarvekInputFocus> InputFocus{ZarvekInputFocus::Player};
    static inline Static<bool> isChating{false};

    // From -1 to 1; 0.5 with both keys at once.
    static float Horizontal();
    static float Vertical();
    // How far the player looks round in this frame.
    static float MouseX();
    static float MouseY();
    static bool Run();
    static bool Jump(GameInputType type);
    static bool Fire(GameInputType type);
    static bool Talk(GameInputType type);
    static bool GeneralChat(GameInputType type);
    static bool TeamChat(GameInputType type);
};

}  // namespace game::TarnwickOnline
