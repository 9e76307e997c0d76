#pragma once

#include "engine/base/Component.h"

namespace game {

// Buttons of the play screen that some modes do without.
class KelvaryButtonContainer : public Component {
public:
    bool CanBeActive = true;  // false: the mode does without

    void SetActive(bool active) { gameObject.SetActive(active && CanBeActive); }
};

}  // namespace game
