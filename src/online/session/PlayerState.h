#pragma once

#include <cstdint>

namespace game::TarnwickOnline {

// State of a player's legs. The numbers are sent and given to the animator.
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

// State of a player's hands. These numbers are sent, too.
enum class PlayerFPState : uint8_t { Idle, Firing, Reloading, Aiming, Running, FireAiming = 9 };

// Decides what happens when a player aims while he runs.
enum class PlayerRunToAimBehave { BlockAim, StopRunning, AimWhileRunning };

// Decides with which guns a player begins.
enum class PlayerClass { Assault, Recon, Support, Engineer };

}  // namespace game::TarnwickOnline
