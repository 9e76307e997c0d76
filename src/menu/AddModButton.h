#pragma once

#include <string>

#include "engine/base/Component.h"

namespace game {

class ModEditor;

// Leads to the editor in which the player makes something of his own. It shows only where there is one.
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
