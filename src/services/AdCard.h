#pragma once

#include "engine/base/Component.h"

namespace game {

// Covers the game while an ad is shown and catches all input.
class AdCard : public Component {
public:
    static AdCard& Build();

    void Update() override;

private:
    Ref<GameObject> card;
};

}  // namespace game
