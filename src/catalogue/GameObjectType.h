#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/Forward.h"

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

// The name as it stands in the enumeration; empty for a number without one.
std::string_view NameOf(GameObjectType type);
std::string_view NameOf(ChapterType chapter);
std::optional<GameObjectType> GameObjectTypeFromName(std::string_view name);
std::optional<ChapterType> ChapterTypeFromName(std::string_view name);
const std::vector<GameObjectType>& AllGameObjectTypes();

}  // namespace game
