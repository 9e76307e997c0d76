#pragma once

#include "engine/base/Component.h"

namespace game {

// Starts and stops the train of a map.
class TrainButton : public Component {
public:
    Ref<GameObject> _startPanel, _stopPanel;  // the faces of the button: to start the train, and to stop it

    void Click();
    void ForceStop();  // called when the player has died; in a room the train belongs to all and goes on

    void Start() override;
    void Update() override;

private:
    void FollowTrain();
    void Redraw();

    bool _isStarted = false;
};

}  // namespace game
