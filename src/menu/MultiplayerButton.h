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

// Opens the window of public rooms.
class MultiplayerWindowButton : public Component {
public:
    void OpenWindow();
    void Start() override;
};

}  // namespace game
