#pragma once

#include "engine/base/Static.h"

namespace game {

enum class SingleModType { None, Default, PvpArena };
// The kind of offline game that the player has started from the menu.
struct CurrentGameData {
    static inline Static<game::SingleModType> SingleModType{game::SingleModType::None};
};

}  // namespace game
