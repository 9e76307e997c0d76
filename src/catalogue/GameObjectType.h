#pragma once

#include <algorithm>

#include "engine/Forward.h"
#include "engine/base/EnumNames.h"

namespace game {

// One kind of object that can be spawned. The name is that of its template and part of stored keys.
enum class GameObjectType : int {
#define TYPE(name, number) name = number,
#include "catalogue/GameObjectTypes.inc"
#undef TYPE
};

// The category of an object, and the tab of the spawn menu that shows it.
enum class ChapterType : int {
    Vorlims,
    Enemies,
    Allies,
    Vehicles,
    Buildings,
    Syringes,
    Modes,
    Bombs,
    Downloadable,
    Composites,
    None,
    Animals,
    Weapons,
    MyContent,
    Blocks,
    Traps,
    Anomalies,
    Fireworks,
    Collections,
    Morph,
    Magic,
};

inline constexpr int gameObjectTypeNumbers[] = {
#define TYPE(name, number) number,
#include "catalogue/GameObjectTypes.inc"
#undef TYPE
};

}  // namespace game

template <>
inline constexpr int engine::EnumEnd<game::GameObjectType> = 1 + *std::ranges::max_element(game::gameObjectTypeNumbers);
