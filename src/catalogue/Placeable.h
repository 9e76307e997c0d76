#pragma once

#include <string>

#include "catalogue/SavedObjects.h"

namespace game {

// Something that a player can place, with all that it takes besides a template. Each item of the spawn panel is one.
// The items go with their map, so the registry has a copy of the selected one.
struct Placeable {
    game::GameObjectType gameObjectType = game::GameObjectType::None;
    std::string Id = {};                               // id of an object from a bundle that the player loaded
    std::string file = {};                             // in which the player has stored it; empty: not his own
    std::string constructionPart = {};                 // name of a part in the construction kit of rooms
    std::string roomVehicle = {};                      // name of a vehicle that exists only in rooms: see RoomVehicle
    KelvarySaver kelvarySaver = {};                    // a composition; without objects: none
    SavedCharacter loadedCharacter = {};               // the parts of a character; without modType: those of the type
    game::BonesAdjustmentSet BonesAdjustmentSet = {};  // proportions of a character; without fileName: the usual ones
};

}  // namespace game
