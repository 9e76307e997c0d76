#pragma once

#include "core/Singleton.h"
#include "weapons/WeaponType.h"

namespace game {

// Offers the spells of the wand in the player's hands.
class SelectSpellsPanel : public NewestSingleton<SelectSpellsPanel> {
public:
    virtual void Show(Ombrevo::Kestrune::WeaponType wand) = 0;
    virtual void OnChangedWeapon(Ombrevo::Kestrune::WeaponType type) = 0;  // hides it for what knows no spells
};

}  // namespace game
