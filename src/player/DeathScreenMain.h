#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

// The screen that offers to go on.
class DeathScreenMain : public Component {
public:
    std::vector<Ref<GameObject>> _hideInIos;

    void Show();
    void Hide();
    static void CloseWindows();  // all that are open over the play screen

    void Wake() override;
};

}  // namespace game
