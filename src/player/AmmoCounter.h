#pragma once

// No scene of the game has this component.

#include "engine/ui/Text.h"

namespace game {

// Shows the rounds of the simple character's weapon: those in the magazine and those in the reserve.
class AmmoCounter : public Component {
public:
    Ref<Text> countTmp;

    void OnEnable() override;
    void OnDisable() override;
    void Start() override { Refresh(); }

private:
    void Refresh();
};

}  // namespace game
