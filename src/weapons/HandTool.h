#pragma once

namespace game {

// What a player holds, by what it does. The offline inventory and the guns of a room give the same things different
// numbers.
enum class HandTool {
    None,
    Firearm,
    GravityGun,
    ToolGun,
    BalloonGun,
    WaterGun,
    FlameThrower,
    PortalGun,
    SprayPaint,
    MagicStick,
    Block,
    Other
};

}  // namespace game
