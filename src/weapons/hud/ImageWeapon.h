#pragma once

// No scene of the game has this component.

#include "engine/ui/Image.h"
#include "weapons/hud/Element.h"

namespace game::Ombrevo::Kestrune {

// Shows a picture of the held weapon with its attachments.
class ImageWeapon : public Element {
public:
    Color imageColor;
    Ref<Image> imageWeaponBody, imageWeaponGrip, imageWeaponLaser, imageWeaponMuzzle, imageWeaponMagazine,
        imageWeaponScope, imageWeaponScopeDefault;

protected:
    void Tick() override;
};

}  // namespace game::Ombrevo::Kestrune
