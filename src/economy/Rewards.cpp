#include "economy/Rewards.h"

#include "engine/data/Preferences.h"

namespace game {

bool Rewards::IsMerged(GameObjectType type) {
    return Preferences().GetInt("MergeUnlock_" + std::string(NameOf(type))) == 1;
}

bool Rewards::IsLuckyBoxUnlocked(GameObjectType type) {
    return Preferences().GetInt("StealMode_LuckyBox_" + std::string(NameOf(type))) == 1;
}

}  // namespace game
