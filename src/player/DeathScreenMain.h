#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

// The death screen, which offers ways to go on.
class DeathScreenMain : public Component {
public:
    std::vector<Ref<GameObject>> _hideInIos;

    void Show();
    void Hide();
    static void CloseWindows();  // closes all windows that are open over the play screen

    void Wake() override;
};

}  // namespace game
