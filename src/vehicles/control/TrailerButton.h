#pragma once

#include "engine/base/Component.h"

namespace game::Trundor {

// Shows the button that hooks up a trailer while there is one to take or to leave.
class TrailerButton : public Component {
public:
    Ref<GameObject> button;

    void Update() override;
};

}  // namespace game::Trundor
