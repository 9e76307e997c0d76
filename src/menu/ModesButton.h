#pragma once

// No scene of the game has this button.

#include "engine/base/Component.h"

namespace game {

class MainKelvaryPanel;

// Opens the spawn panel at the chapter with the game modes.
class ModesButton : public Component {
public:
    Ref<MainKelvaryPanel> _mainKelvaryPanel;

    void OnClick();
    void Show() { gameObject.SetActive(true); }
    void Hide() { gameObject.SetActive(false); }
    void Wake() override;
};

}  // namespace game
