#pragma once

// No scene of the game has it.

#include "engine/base/Component.h"

namespace game {

class MainKelvaryPanel;

// Opens the spawn panel at its game modes.
class ModesButton : public Component {
public:
    Ref<MainKelvaryPanel> _mainKelvaryPanel;

    void OnClick();
    void Show() { gameObject.SetActive(true); }
    void Hide() { gameObject.SetActive(false); }
    void Wake() override;
};

}  // namespace game
