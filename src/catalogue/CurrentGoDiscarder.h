#pragma once

#include "engine/base/Component.h"

namespace game {

// Chooses what the player of a room places before he has chosen anything himself.
class CurrentGoDiscarder : public Component {
public:
    static void ChooseFirstObject();  // of this mode

    void Start() override { ChooseFirstObject(); }
};

}  // namespace game
