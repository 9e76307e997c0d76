#pragma once

#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/data/Json.h"
#include "engine/math/Color.h"

namespace game::Logic::StealMode {

class Brainrot;

enum class BrainrotRarity { None, Common, Rare, Epic, Legendary };

// A figure that can be bought.
struct BrainrotData {
    std::string Name;        // as shown to players
    std::string PrefabName;  // name of the figure's template, and of its model below assets/models/figures
    BrainrotRarity Rarity = BrainrotRarity::None;
    int Price = 0;
    float Income = 0;  // money a second
};

// All figures, and how often each rarity appears. Loaded from assets/Configs/StealMode.json.
struct BrainrotsConfig {
    std::vector<BrainrotData> BrainrotsData;  // bots start with some of the first four
    std::vector<float> RarityChances;         // percent, from common to legendary

    static const BrainrotsConfig& Instance();
    std::vector<BrainrotData> GetBrainrotsDataByRarity(BrainrotRarity rarity) const;
    const BrainrotData* Find(const std::string& prefabName) const;
};

struct StealModeUtils {
    // Keeps only the figures with the highest price in the list.
    static void KeepMostExpensive(std::vector<Ref<Brainrot>>& figures);
};

}  // namespace game::Logic::StealMode
