#pragma once

#include "engine/base/Component.h"

namespace game {

// Says once what the cloud is for. The first touch hides it for good.
class CloudTutorial : public Component {
public:
    void Wake() override;
    void Update() override;
};

}  // namespace game
