#pragma once

#include <string>
#include <vector>

#include "catalogue/ChooseButton.h"

namespace game {

// Hides items that only one map offers from the start. On other maps each of them is shown once the player has spawned
// its type.
class MapItemsLock : public Component {
public:
    std::string _defaultUnlockedOnMap;  // scene name of the map that offers them from the start
    std::vector<Ref<ChooseButton>> _itemsToHide;

    void Start() override;
};

}  // namespace game
