#pragma once

#include "engine/physics/BoxCollider.h"
#include "modes/roleplay/PlayerZone.h"

namespace game {

class PropertyPlot;

// A house that a player has bought. It rises out of the ground. While its owner is inside, he can exchange it for
// another one. Its zone is the whole interior.
class Property : public PlayerZone {
public:
    int propertyId = 0;
    Ref<PropertyPlot> plot;        // the plot on which the house stands
    Ref<BoxCollider> boxCollider;  // stands in for the walls until the house has risen
    Ref<GameObject> furnishing;    // hidden when the player is far away

    bool isMine() const;
    // Whether the thing stands in a door of a house that belongs to the local player.
    static bool HasInOwnDoor(const GameObject& thing);
    // Lets the house grow out of the ground. The player and movable things in its way are put in front of it.
    // `isBought`: its owner did not have it before.
    void Rise(bool isBought);

    void Wake() override;

protected:
    void OnPlayerEntered() override;
    void OnPlayerLeft() override;

private:
    bool IsOfHouse(const GameObject& part) const;
    void ClearGround(bool isBought) const;
    void OnRisen();
};

}  // namespace game
