#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"

namespace game {

class ChooseButton;

// What a map has for itself, and what it lacks: assets/maps/rules.json. Other maps are like the open grass. Tabs go by
// the names of ChapterType, items by GameObjectType, tools by Syringe.
struct MapRules {
    std::vector<std::string> ownTabs, ownItems;  // no other map has them
    bool ownEverywhereOnIos = false;             // but the iOS edition has them on all maps
    std::vector<std::string> withoutTabs, withoutItems, withoutTools;
    bool gravityGun = true, portalGun = false;
    bool gravityGunButton = true;  // among the weapons; without it any item of the spawn panel brings the gun
    bool roomItems = true;         // on the play screen, for playing with friends
    bool fogSwitch = false;        // among the settings
    bool night = false;            // at first
    bool revivesAtStart = false;   // players who die begin at the start, since they would fall again where they died
    bool ownGame = false;          // is played there: nobody is led to the catalogue for his first fight

    RECORD_FIELDS(ownTabs, ownItems, ownEverywhereOnIos, withoutTabs, withoutItems, withoutTools, gravityGun, portalGun,
                  gravityGunButton, roomItems, fogSwitch, night, revivesAtStart, ownGame)

    static const MapRules& Of(std::string_view scene);
    static const MapRules& OfOpenMap();
    // Whether the open map has this item at all.
    static bool Carries(const ChooseButton& item);
};

}  // namespace game
