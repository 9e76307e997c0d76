#pragma once

#include "engine/base/Component.h"

namespace game {

// Opens the lobby of the online game.
class MultiplayerButton : public Component {
public:
    void OpenMultiplayerWindow();
    void SendClickEvent();
    void Start() override;
};

// Opens the window of public rooms: see MultiplayerRPLoader.
class MultiplayerWindowButton : public Component {
public:
    void Start() override;
};

}  // namespace game
