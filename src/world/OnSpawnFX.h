#pragma once

#include "engine/base/Component.h"

namespace game {

// The burst of earth when a helper comes out of the ground. Its object is below the helper, and inactive until then.
class OnSpawnFX : public Component {
public:
    void Show();
    void Hide();
};

}  // namespace game
