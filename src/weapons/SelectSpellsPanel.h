#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "weapons/WeaponType.h"

namespace game {

// Offers the spells of the wand in the player's hands.
class SelectSpellsPanel : public Component {
public:
    static SelectSpellsPanel* Instance() { return instance->Get(); }

    virtual void Show(Ombrevo::Kestrune::WeaponType wand) = 0;
    virtual void OnChangedWeapon(Ombrevo::Kestrune::WeaponType type) = 0;  // hides it for what knows no spells

protected:
    static inline Static<Ref<SelectSpellsPanel>> instance;
};

}  // namespace game
