#pragma once

namespace game {

// What a player holds, by what it does. The offline inventory and the guns of a room give the same things different
// numbers. Offline the column "tool" of assets/weapons/Inventory.json names it; what has none is a firearm.
enum class HandTool {
    None,
    Firearm,
    Melee,
    Other,
    Stinger,
    PistolHand,
    OrbitalStrike,
    // From here on they are tools, with which nobody is threatened.
    GravityGun,
    ToolGun,
    BalloonGun,
    WaterGun,
    FlameThrower,
    PortalGun,
    SprayPaint,
    MagicStick,
    Block,
    GrabHands,
    LabubuGun,
    IronHands,
    LightningBallHands,
    PushGun
};

constexpr bool IsPeaceful(HandTool tool) { return tool >= HandTool::GravityGun; }

}  // namespace game
