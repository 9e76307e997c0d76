#pragma once

#include "catalogue/GameModeConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

// The tile of one game mode: its picture and name. A tap opens its map.
class ModeTile : public Component {
public:
    Ref<Button> button;
    Ref<Image> picture;
    Ref<Text> nameTxt;

    void Show(const GameModeConfig& mode);

private:
    void Open();
    std::string mapName;
};

}  // namespace game
