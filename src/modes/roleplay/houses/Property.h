#pragma once

#include "engine/physics/BoxCollider.h"
#include "modes/roleplay/PlayerZone.h"

namespace game {

class PropertyPlot;

// A house that somebody has bought. It rises out of the ground; then its owner can change it for another one while he
// is in it. Its zone is all of its inside.
class Property : public PlayerZone {
public:
    int propertyId = 0;
    Ref<PropertyPlot> plot;        // the plot on which it stands
    Ref<BoxCollider> boxCollider;  // in place of its walls until it has risen
    Ref<GameObject> furnishing;    // hidden when the player is far away

    bool isMine() const;
    // Whoever is in its way is set down before it.
    void Rise();

    void Wake() override;

protected:
    void OnPlayerEntered() override;
    void OnPlayerLeft() override;

private:
    void ClearGround() const;
    void Finish();
};

}  // namespace game
