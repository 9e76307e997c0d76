#pragma once

#include "engine/base/Component.h"

namespace game {

// Where the player buys things for his coins.
class Shop : public Component {
public:
    void Show() { gameObject.SetActive(true); }
};

}  // namespace game
