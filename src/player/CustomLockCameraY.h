#pragma once

#include "engine/base/Component.h"

namespace game {

// Keeps a camera at one height.
class CustomLockCameraY : public Component {
public:
    float m_YPosition = 10;

    void LateUpdate() override;
};

}  // namespace game
