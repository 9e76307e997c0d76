#pragma once

#include <vector>

#include "engine/ui/CanvasRect.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "modes/roleplay/houses/PropertyConfig.h"
#include "player/PositionSwitcher.h"

namespace game {

// References to the parts of the window for choosing a house, and of the question that confirms the purchase.
struct PropertySelectScreen {
    struct BuyPopUp {
        Ref<PositionSwitcher> positionSwitcher;
        Ref<Image> image;
        Ref<Text> priceTxt;
    };
    struct ContentGroup {
        PropertyConfig::PropertySize size = PropertyConfig::PropertySize::Small;
        Ref<Transform> parent;   // parent of the entries of this size
        Ref<GameObject> border;  // frame that is hidden while it has no entries
    };

    Ref<PositionSwitcher> positionSwitcher;
    Ref<CanvasRect> generalContent;
    BuyPopUp buyPopUp;
    std::vector<ContentGroup> contentGroups;
};

}  // namespace game
