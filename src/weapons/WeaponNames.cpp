#include "weapons/WeaponNames.h"

namespace game::Ombrevo::Kestrune {

std::string_view NameOf(WeaponType type) {
    static constexpr std::string_view names[WeaponTypeCount] = {"AssaultRifle1",
                                                                "Handgun",
                                                                "SMG02",
                                                                "AssaultRifle2",
                                                                "AssaultRifle3",
                                                                "GravyGun",
                                                                "RocketLauncher",
                                                                "ToolGun",
                                                                "FlameThrower",
                                                                "WaterGun",
                                                                "SMG04",
                                                                "SMG05",
                                                                "PortalGun",
                                                                "MagicStick",
                                                                "Stinger",
                                                                "BaloonGun",
                                                                "Crowbar",
                                                                "Revolver",
                                                                "LaserGun",
                                                                "Crossbow",
                                                                "CompositeWeapon",
                                                                "Block",
                                                                "AKDragon",
                                                                "AKGold",
                                                                "AKSci",
                                                                "M4",
                                                                "M4Fire",
                                                                "P90",
                                                                "Tec",
                                                                "None",
                                                                "Minigun",
                                                                "SprayPaint",
                                                                "GrabHands",
                                                                "LabubuGun",
                                                                "PistolHand",
                                                                "IronHands",
                                                                "LightningBallHands",
                                                                "EmptyHands",
                                                                "OmniLaser",
                                                                "GodzillaFire",
                                                                "TheRamHands",
                                                                "FireWand",
                                                                "WindWand",
                                                                "HuggyWuggyHands"};
    return names[int(type)];
}

}  // namespace game::Ombrevo::Kestrune
