#pragma once

#include <string>
#include <vector>

#include "catalogue/ChooseButton.h"

namespace game {

// Hides items of the panel that only one map offers from the start. On the other maps each comes once the player has
// spawned its type.
class MapItemsLock : public Component {
public:
    std::string _defaultUnlockedOnMap;  // name of its scene
    std::vector<Ref<ChooseButton>> _itemsToHide;

    void Start() override;
};

}  // namespace game
