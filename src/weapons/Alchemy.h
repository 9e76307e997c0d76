#pragma once

namespace game {

// The things that items of the tabs for weapons and alchemy put into the player's hands. Stored keys have these names.
enum class Alchemy {
    Fire,
    Water,
    Acid,
    Portal,
    MagicStick,
    Stinger,
    BalloonsGun,
    RedGravyGun,
    Weapon,
    SprayPaint,
    GrabHands,
    LabubuGun,
    PistolHand,
    IronHands,
    LightningBallHands,
    PushGun,
    OrbitalStrike
};

// The spells of the magic stick.
enum class Spell { Barrels, Telekinesis };

}  // namespace game
