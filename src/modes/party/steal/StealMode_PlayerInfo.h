#pragma once

#include <string>

#include "economy/Consumable.h"
#include "engine/base/Ref.h"

namespace game::Logic::StealMode {

class StealMode_SpotsGroup;

// Somebody who takes part. Everybody begins with the same money, whatever he had the last time.
struct StealMode_PlayerInfo {
    StealMode_PlayerInfo(int id, std::string nickname, StealMode_SpotsGroup* base);

    int Id;  // 0 is the player; the bots follow as they came
    std::string Nickname;
    Consumable Money;
    Ref<StealMode_SpotsGroup> SpotsGroup;
};

// Names that players give themselves; two bots may draw the same.
struct Nicknames {
    static std::string GetName();
};

// The lucky boxes that the player has opened, for good.
struct StealModePersistentData {
    static void UnlockLuckyBox(const std::string& id);
    static void ResetSave(const std::string& id);
    static bool IsLuckyBoxUnlocked(const std::string& id);
};

}  // namespace game::Logic::StealMode
