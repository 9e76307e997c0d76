#pragma once

#include "engine/base/Component.h"

namespace game {

// A group of buttons on the play screen that some modes don't use.
class KelvaryButtonContainer : public Component {
public:
    bool CanBeActive = true;  // false: the current mode doesn't use them

    void SetActive(bool active) { gameObject.SetActive(active && CanBeActive); }
};

}  // namespace game
