#pragma once

#include "core/GameObjectType.h"

namespace game::Code::Logic::DedevuzMod {

enum class RoviroType { None, Good, Evil };

// Which characters of the catalogue sing, and what: a variant of the sound "song".
struct MusicFigure {
    GameObjectType type;
    RoviroType kind;
    const char* part;

    static const MusicFigure* Find(GameObjectType type);  // null for all others
};

}  // namespace game::Code::Logic::DedevuzMod
