#pragma once

#include <vector>

#include "engine/ui/CanvasRect.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "modes/roleplay/houses/PropertyConfig.h"
#include "player/PositionSwitcher.h"

namespace game {

// The houses among which a player chooses, and the question whether he means it.
struct PropertySelectScreen {
    struct BuyPopUp {
        Ref<PositionSwitcher> positionSwitcher;
        Ref<Image> image;
        Ref<Text> priceTxt;
    };
    struct ContentGroup {
        PropertyConfig::PropertySize size = PropertyConfig::PropertySize::Small;
        Ref<Transform> parent;   // of the entries of this size
        Ref<GameObject> border;  // a frame that shows only while there are any
    };

    Ref<PositionSwitcher> positionSwitcher;
    Ref<CanvasRect> generalContent;
    BuyPopUp buyPopUp;
    std::vector<ContentGroup> contentGroups;
};

}  // namespace game
