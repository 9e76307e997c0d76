#pragma once

#include <string>

#include "engine/base/Component.h"

namespace game {

class ModEditor;

// Opens the editor in which the player makes things of his own. The button is hidden where there is no such editor.
class AddModButton : public Component {
public:
    std::string typeOfMod;  // "vorlims", "enemies", "allies" or "weapon"

    void OnClick();

    void Wake() override;
    void Start() override;

private:
    static ModEditor* Editor();

    bool worked = false;
};

}  // namespace game
