#pragma once

#include "engine/Forward.h"
#include "engine/base/EnumNames.h"

namespace game {

// One kind of object that can be spawned. The name is that of its template and part of stored keys. These are the types
// that the code may name; those that only a line of the catalogue has are values of this type, too.
enum class GameObjectType : int {
#define TYPE(name, number) name = number,
#include "core/GameObjectTypes.inc"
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

}  // namespace game

// With the types of the catalogue's files.
template <> const engine::detail::EnumTable& engine::detail::TableOf<game::GameObjectType>();
