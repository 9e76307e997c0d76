#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "menu/MapButton.h"

namespace game {

struct GameModeConfig;

// The tile of a game mode, with its picture and name. A tap opens the mode's map.
class ModeTile : public Component {
public:
    Ref<Button> button;
    Ref<MapButton> map;
    Ref<Image> picture;
    Ref<Text> nameTxt;

    void Show(const GameModeConfig& mode);
};

}  // namespace game
