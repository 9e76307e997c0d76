#pragma once

// No scene of the game has it.

#include "engine/ui/Image.h"
#include "weapons/hud/Element.h"

namespace game::Ombrevo::Kestrune {

// A picture of the weapon in hand, with its attachments.
class ImageWeapon : public Element {
public:
    Color imageColor;
    Ref<Image> imageWeaponBody, imageWeaponGrip, imageWeaponLaser, imageWeaponMuzzle, imageWeaponMagazine,
        imageWeaponScope, imageWeaponScopeDefault;

protected:
    void Tick() override;
};

}  // namespace game::Ombrevo::Kestrune
