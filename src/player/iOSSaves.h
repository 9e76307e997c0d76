#pragma once

#include "scene/Map.h"

namespace game {

// Choices and progress of the player that the edition for iOS remembers.
class iOSSaves {
public:
    // The kind of play that the player chose last: free building, or missions with a goal.
    static Map::GameType LastGameType();
    static bool IsMissionPlay() { return LastGameType() == Map::GameType::Missions; }
    static void SetLastGameType(Map::GameType type);
    static int Level();  // from 1
    static void SetLevel(int level);
};

}  // namespace game
