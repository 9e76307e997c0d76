#pragma once

// No scene of the game has it.

namespace game {

// The game behaves as on a phone, whatever it runs on.
struct CurrentPlatform {
    static constexpr bool IsEditor() { return false; }
    static constexpr bool IsStandalone() { return false; }
};

}  // namespace game
