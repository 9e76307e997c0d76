#pragma once

#include <string>
#include <string_view>

#include "core/Singleton.h"

namespace game {

// Gives a prize to players who place many different characters in a row. The prize is a code, a new one each time.
class HamsterEventManager : public FirstSingleton<HamsterEventManager> {
public:
    int needSpawnObjects = 20;

    int NeedObjectsToSpawn() const { return needSpawnObjects; }
    void AddSpawnedCount(std::string_view currentCharacterName);  // the same character twice in a row counts once
    bool UpdateProgress();  // begins the next round and returns true if this one is finished
    static bool PrizeWasRecieved();
    static std::string GetCode();  // code for the last finished round
    static int Progress();
};

}  // namespace game
