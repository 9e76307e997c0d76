#pragma once

#include <string>
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"

namespace game::Trundor {

// The kit's own menu: other scenes, the gamepads of two players, and help on F1.
class Menu : public Component {
public:
    struct ButtonScene {
        Ref<Button> Btn;
        std::string Scene;
    };

    std::vector<ButtonScene> ButtonScenes;
    bool CanHideMainMenu = false;
    Ref<GameObject> MainParent, HelpUIParent;
    Ref<DropDown> GamepadPlayer1, GamepadPlayer2;

    void Wake() override;
    void Start() override;
    void Update() override;
    void OnDisable() override;

private:
    void SelectGamepad(bool first, int index);
};

}  // namespace game::Trundor
