#pragma once

#include "engine/base/Component.h"

namespace game {

// Switches off the swinging of the offline player's steps while he is on the train: it would add up with that of the
// train. It is a component of the engine's object.
class TheTrain_PlayerCarrier : public Component {
public:
    void Update() override;
    void OnDisable() override { SetOnBoardOffline(false); }

private:
    void SetOnBoardOffline(bool onBoard);

    bool wasOnBoard = false;
};

}  // namespace game
