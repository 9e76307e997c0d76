#pragma once

#include <string>

#include "economy/Consumable.h"
#include "engine/base/Ref.h"

namespace game::Logic::StealMode {

class StealMode_SpotsGroup;

// Data of the player or a bot. All start with the same money in every game.
struct StealMode_PlayerInfo {
    StealMode_PlayerInfo(int id, std::string nickname, StealMode_SpotsGroup* base);

    int Id;  // 0 is the player; bots are numbered from 1
    std::string Nickname;
    Consumable Money;
    Ref<StealMode_SpotsGroup> SpotsGroup;
};

// Random names for bots. Two bots may get the same one.
struct Nicknames {
    static std::string GetName();
};

// Remembers for good which lucky boxes the player has opened.
struct StealModePersistentData {
    static void UnlockLuckyBox(const std::string& id);
    static void ResetSave(const std::string& id);
    static bool IsLuckyBoxUnlocked(const std::string& id);
};

}  // namespace game::Logic::StealMode
