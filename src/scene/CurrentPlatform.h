#pragma once

// Nothing in the game uses this class.

namespace game {

// Tells on which kind of platform the game runs. It always answers as on a phone.
struct CurrentPlatform {
    static constexpr bool IsEditor() { return false; }
    static constexpr bool IsStandalone() { return false; }
};

}  // namespace game
