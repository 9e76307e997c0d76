#pragma once

namespace game {

// What an item of the weapon and alchemy tabs puts into the player's hands. The names are part of stored keys.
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

// What the magic stick does.
enum class Spell { Barrels, Telekinesis };

}  // namespace game
