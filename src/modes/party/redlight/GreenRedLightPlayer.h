#pragma once

#include "engine/base/Component.h"

namespace game {

// State of the local player in the game of red and green light. Attached to the player's body.
class GreenRedLightPlayer : public Component {
public:
    bool CrossedFinishLine() const { return crossedFinishLine; }
    bool Moved() const { return _moved; }
    bool Alive() const;

    void SetCrossedFinishLine(bool crossed);
    // Begins to watch for movement, after a moment in which the player can stop. Does nothing if it watches already.
    void StartTrackMovement();
    void StopTrackMovement() { _trackingMovement = _moved = false; }

    void Update() override;

private:
    bool crossedFinishLine = false, _trackingMovement = false, _moved = false;
    double trackedFrom = 0;  // real time
    Vector3 _startPosition;
};

}  // namespace game
