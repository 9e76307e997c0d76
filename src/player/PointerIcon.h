#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

// An arrow on the screen that points to a target in the world.
class PointerIcon : public Component {
public:
    Ref<Image> mainIcon;
    Ref<Text> distanceTxt;  // distance in metres
};

}  // namespace game
