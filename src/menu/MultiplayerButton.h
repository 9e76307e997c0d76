#pragma once

#include "engine/base/Component.h"

namespace game {

// Leads to the games with others.
class MultiplayerButton : public Component {
public:
    void OpenMultiplayerWindow();
    void SendClickEvent();
    void Start() override;
};

// Leads to the window of public rooms: see MultiplayerRPLoader.
class MultiplayerWindowButton : public Component {
public:
    void Start() override;
};

}  // namespace game
