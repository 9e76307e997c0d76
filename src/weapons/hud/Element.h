#pragma once

// No scene of the game has any of these components.

#include "engine/ui/Text.h"

namespace game::Ombrevo::Kestrune {

class CharacterBehaviour;
class InventoryBehaviour;
class WeaponBehaviour;

// The base of the weapon kit's own displays. Tick is called every frame.
class Element : public Component {
public:
    void Wake() override;
    void Update() override;

protected:
    virtual void Tick() {}

    Ref<CharacterBehaviour> characterBehaviour;
    Ref<InventoryBehaviour> inventoryBehaviour;
    Ref<WeaponBehaviour> equippedWeaponBehaviour;
};

// A display that writes into the text on its object.
class ElementText : public Element {
public:
    void Wake() override;

protected:
    Ref<Text> textMesh;
};

}  // namespace game::Ombrevo::Kestrune
