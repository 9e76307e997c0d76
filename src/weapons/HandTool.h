#pragma once

namespace game {

// The purpose of the thing that a player holds. The same thing has different numbers in the offline inventory and among
// the guns of a room. Offline the field "tool" in assets/weapons/Inventory.json gives this value; without it the thing
// is a firearm.
enum class HandTool {
    None,
    Firearm,
    Melee,
    Other,
    Stinger,
    PistolHand,
    OrbitalStrike,
    // The members from here on are tools, with which a player threatens nobody.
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
