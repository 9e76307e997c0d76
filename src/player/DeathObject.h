#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

class SkinIdHolder;

// The player's body, where he fell.
class DeathObject : public Component {
public:
    Ref<GameObject> DeathObj;  // is shown and hidden with it

    void Show();
    void Hide();
    void SetSkin(int id);

    void OnEnable() override;

private:
    std::vector<Ref<SkinIdHolder>> _skinIdHolders;  // found when they are first needed
};

}  // namespace game
