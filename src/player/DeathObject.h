#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

class SkinIdHolder;

// The player's dead body, shown at the place of death.
class DeathObject : public Component {
public:
    Ref<GameObject> DeathObj;  // shown and hidden together with this object

    void Show();
    void Hide();
    void SetSkin(int id);

    void OnEnable() override;

private:
    std::vector<Ref<SkinIdHolder>> _skinIdHolders;  // filled when first needed
};

}  // namespace game
