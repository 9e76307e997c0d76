#pragma once

#include "engine/base/Component.h"

namespace game {

// A hint that explains the shared saves. It is shown only once: the first touch hides it for good.
class CloudTutorial : public Component {
public:
    void Wake() override;
    void Update() override;
};

}  // namespace game
