/*
 * Gives displays their character and inventory once, at Wake, and the equipped weapon anew every
 * frame just before Tick, so that a change of weapon shows at once.
 */
#include "weapons/hud/Element.h"

#include "weapons/CharacterBehaviour.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/kit/GameModeService.h"

namespace game::Ombrevo::Kestrune {

void Element::Wake() {
    characterBehaviour = CharacterOf(*this);
    if (characterBehaviour) inventoryBehaviour = characterBehaviour->GetInventory();
}

// The inventory comes from the character, so without a character Tick doesn't run at all.
void Element::Update() {
    if (!inventoryBehaviour) return;
    equippedWeaponBehaviour = inventoryBehaviour->GetEquipped();
    Tick();
}

void ElementText::Wake() {
    // Needed first: without it there would be no inventory, and Update would never reach Tick.
    Element::Wake();
    textMesh = GetComponent<Text>();
}

}  // namespace game::Ombrevo::Kestrune
