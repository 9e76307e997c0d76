#pragma once

#include "engine/base/Component.h"

namespace game {

// The burst in which a helper comes out of the ground. It waits below him, switched off.
class OnSpawnFX : public Component {
public:
    void Show();
    void Hide();
};

}  // namespace game
