#include "modes/party/steal/BrainrotsConfig.h"

#include <algorithm>

#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/data/Resources.h"
#include "modes/party/steal/Brainrot.h"

namespace game::Logic::StealMode {

namespace {

struct FigureRow {
    std::string name, model, rarity;
    int price = 0;
    float income = 0;

    RECORD_FIELDS(name, model, rarity, price, income)
};

struct Rows {
    std::vector<float> chances;
    std::vector<FigureRow> figures;

    RECORD_FIELDS(chances, figures)
};

}  // namespace

const BrainrotsConfig& BrainrotsConfig::Instance() {
    static const Static<BrainrotsConfig> instance;
    BrainrotsConfig& config = *instance;
    if (!config.BrainrotsData.empty()) return config;
    const auto rows = Resources().Load<Rows>("Configs/StealMode");
    if (!rows) return config;
    config.RarityChances = rows->chances;
    for (const FigureRow& row : rows->figures) {
        const auto rarity = EnumFromName<BrainrotRarity>(row.rarity);
        if (!rarity) Log::Error("Figure " + row.name + ": there is no rarity " + row.rarity);
        config.BrainrotsData.push_back(
            {row.name, row.model, rarity.value_or(BrainrotRarity::Common), row.price, row.income});
    }
    return config;
}

std::vector<BrainrotData> BrainrotsConfig::GetBrainrotsDataByRarity(BrainrotRarity rarity) const {
    std::vector<BrainrotData> found;
    std::ranges::copy_if(BrainrotsData, std::back_inserter(found),
                         [&](const BrainrotData& each) { return each.Rarity == rarity; });
    return found;
}

const BrainrotData* BrainrotsConfig::Find(const std::string& prefabName) const {
    const auto found = std::ranges::find(BrainrotsData, prefabName, &BrainrotData::PrefabName);
    return found == BrainrotsData.end() ? nullptr : &*found;
}

void StealModeUtils::KeepMostExpensive(std::vector<Ref<Brainrot>>& figures) {
    int highest = 0;
    for (const auto& figure : figures) highest = std::max(highest, figure->Price);
    std::erase_if(figures, [&](const auto& figure) { return figure->Price != highest; });
}

}  // namespace game::Logic::StealMode
