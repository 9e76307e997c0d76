#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"

namespace game {

class ChooseButton;

// The ways in which a map differs from open grassland, such as items that only this map has. Loaded from
// assets/maps/rules.json. Tabs are named as in ChapterType, items as in GameObjectType, tools as in Syringe.
struct MapRules {
    std::vector<std::string> ownTabs, ownItems;  // tabs and items of the spawn menu that no other map has
    bool ownEverywhereOnIos = false;             // on iOS all maps have them
    std::vector<std::string> withoutTabs, withoutItems, withoutTools;
    bool gravityGun = true, portalGun = false;
    // The gravity gun has a button in the row of weapons. Without it, choosing any item of the spawn menu brings the
    // gravity gun.
    bool gravityGunButton = true;
    bool roomItems = true;        // items that are of use only with friends, on the play screen
    bool fogSwitch = false;       // switch in the settings
    bool night = false;           // begins at night
    bool revivesAtStart = false;  // players who die begin at the start, since they would fall again where they died
    // The map has a game of its own, so players aren't guided to the catalogue for their first fight.
    bool ownGame = false;

    RECORD_FIELDS(ownTabs, ownItems, ownEverywhereOnIos, withoutTabs, withoutItems, withoutTools, gravityGun, portalGun,
                  gravityGunButton, roomItems, fogSwitch, night, revivesAtStart, ownGame)

    static const MapRules& Of(std::string_view scene);  // usual rules for maps that are not in the file
    static const MapRules& OfOpenMap();                 // of the map that is being played
    // Returns whether the map being played has this item.
    static bool Carries(const ChooseButton& item);
};

}  // namespace game
