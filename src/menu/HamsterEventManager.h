#pragma once

#include <string>
#include <string_view>

#include "core/Singleton.h"

namespace game {

// A prize for those who place many different characters in a row: a code, a new one for each time.
class HamsterEventManager : public FirstSingleton<HamsterEventManager> {
public:
    int needSpawnObjects = 20;

    int NeedObjectsToSpawn() const { return needSpawnObjects; }
    void AddSpawnedCount(std::string_view currentCharacterName);  // the same twice in a row counts once
    bool UpdateProgress();                                        // begins the next round, if this one is finished
    static bool PrizeWasRecieved();
    static std::string GetCode();  // of the last round that was finished
    static int Progress();
};

}  // namespace game
