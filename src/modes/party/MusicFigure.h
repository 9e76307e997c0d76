#pragma once

#include "core/GameObjectType.h"

namespace game::Code::Logic::DedevuzMod {

enum class RoviroType { None, Good, Evil };

// A character of the catalogue that sings, with its variant of the sound "song".
struct MusicFigure {
    GameObjectType type;
    RoviroType kind;
    const char* part;

    static const MusicFigure* Find(GameObjectType type);  // null if this character doesn't sing
};

}  // namespace game::Code::Logic::DedevuzMod
