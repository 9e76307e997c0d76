#pragma once

#include "engine/base/Component.h"

namespace game {

// Selects the object that a player places before having chosen anything. Playing alone, a choice of an earlier map
// stays.
class CurrentGoDiscarder : public Component {
public:
    static void ChooseFirstObject();  // selects the first object of the current mode

    void Start() override;
};

}  // namespace game
