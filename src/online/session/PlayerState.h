#pragma once

#include <cstdint>

namespace game::TarnwickOnline {

// What a player's legs do. The numbers are sent and given to the animator.
enum class PlayerState : uint8_t {
    Idle,
    Walking,
    Running,
    Crouching,
    Jumping,
    Climbing,
    Sliding,
    Dropping,
    Gliding,
    InVehicle,
    Stealth
};

// What his hands do. The same holds for these numbers.
enum class PlayerFPState : uint8_t { Idle, Firing, Reloading, Aiming, Running, FireAiming = 9 };

// What becomes of aiming and running when he does both.
enum class PlayerRunToAimBehave { BlockAim, StopRunning, AimWhileRunning };

// Chooses the guns that he begins with.
enum class PlayerClass { Assault, Recon, Support, Engineer };

}  // namespace game::TarnwickOnline
