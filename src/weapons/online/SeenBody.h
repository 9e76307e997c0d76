#pragma once

// No scene of the game has this component: the players of rooms are in online/session/.

#include "engine/base/Component.h"

namespace game::OmbrevoCOnline::Kestrune {

// The body of a player as others see it, without the arms and the weapon. Its walking animation follows the movement.
class SeenBody : public Component {
public:
    // Adds the body below the player. It is hidden at first, since the player doesn't see his own body.
    static SeenBody& AddTo(GameObject& player);
    // Shows the body, and moves the arms from the player's view to the shoulders.
    void Show(Transform& arms);

    void Start() override { lastPlace = transform.Position(); }
    void Update() override;

private:
    Vector3 lastPlace;
};

}  // namespace game::OmbrevoCOnline::Kestrune
