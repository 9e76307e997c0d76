#pragma once

#include "engine/base/Component.h"

namespace game {

// What the game of red and green light knows of the own player, on his avatar.
class GreenRedLightPlayer : public Component {
public:
    bool CrossedFinishLine() const { return crossedFinishLine; }
    bool Moved() const { return _moved; }
    bool Alive() const;

    void SetCrossedFinishLine(bool crossed);
    // He has a moment to come to a halt. Starting again changes nothing.
    void StartTrackMovement();
    void StopTrackMovement() { _trackingMovement = _moved = false; }

    void Update() override;

private:
    bool crossedFinishLine = false, _trackingMovement = false, _moved = false;
    double trackedFrom = 0;  // real time
    Vector3 _startPosition;
};

}  // namespace game
