#include "content/SaveManager.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/data/Files.h"

namespace game {

void SaveManager::AddRewardToJson(const std::string& name) {
    const Files::Path path = Files::Root() / "Rewards";
    UnlockedRewards rewards;
    if (const auto text = Files::Read(path)) {
        std::string problem;
        if (auto stored = PlainJson::Read<UnlockedRewards>(*text, &problem))
            rewards = std::move(*stored);
        else if (!problem.empty())
            Files::SetAside(path);
    }
    if (std::find(rewards.names.begin(), rewards.names.end(), name) != rewards.names.end()) return;
    rewards.names.push_back(name);
    if (!Files::Write(path, PlainJson::Write(rewards))) Log::Error("The unlocked rewards could not be stored");
}

}  // namespace game
