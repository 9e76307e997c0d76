#pragma once

#include <string>

#include "engine/render/Texture.h"

namespace game {

// What there is to do in the role-play city.
struct QuestsConfig {
    struct QuestData {
        std::string questID, questName;
        SpriteRef markerIco;  // of the arrows that point to its targets
    };
};

}  // namespace game
