#pragma once

#include "engine/Forward.h"
#include "engine/base/EnumNames.h"

namespace game {

// The types of objects that can be spawned. The name is that of the template, and a part of stored keys. Only types
// that the code names are listed here; those that only a line of the catalogue has are values of this enumeration, too.
enum class GameObjectType : int {
#define TYPE(name, number) name = number,
#include "core/GameObjectTypes.inc"
#undef TYPE
};

// The category of an object, which is also its tab in the spawn menu.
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

}  // namespace game

// The table also has the types that only the catalogue's files name.
template <> const engine::detail::EnumTable& engine::detail::TableOf<game::GameObjectType>();
