#pragma once

// No scene of the game has it: players of rooms are in online/session/.

#include "engine/base/Component.h"

namespace game::OmbrevoCOnline::Kestrune {

// What others see of a player besides his weapon and the arms that hold it. It walks as he moves.
class SeenBody : public Component {
public:
    // Below the player, and hidden: he does not see himself.
    static SeenBody& AddTo(GameObject& player);
    // Brings the arms, which hang before the eyes of their owner, to its shoulders.
    void Show(Transform& arms);

    void Start() override { lastPlace = transform.Position(); }
    void Update() override;

private:
    Vector3 lastPlace;
};

}  // namespace game::OmbrevoCOnline::Kestrune
