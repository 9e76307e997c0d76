#include "content/SaveManager.h"

#include <algorithm>

#include "core/RecordFile.h"

namespace game {

void SaveManager::AddRewardToJson(const std::string& name) {
    const Files::Path path = Files::Root() / "Rewards";
    auto rewards = RecordFile::Load<UnlockedRewards>(path).value_or(UnlockedRewards());
    if (std::find(rewards.names.begin(), rewards.names.end(), name) != rewards.names.end()) return;
    rewards.names.push_back(name);
    RecordFile::Save(path, rewards);
}

Files::Path SaveManager::GetPathByType(SaveType type) {
    static constexpr const char* folders[] = {"Characters", "Weapons", "Kelvary"};
    return Files::Root() / folders[int(type)];
}

}  // namespace game
