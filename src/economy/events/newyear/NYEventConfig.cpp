#include "economy/events/newyear/NYEventConfig.h"

#include "core/LoggerHelper.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Static.h"
#include "engine/data/Resources.h"

namespace game::NYEvent2025 {

namespace {

// One reward in the file, with names where NYEventRewardData has enumerations.
struct RewardRow {
    std::string name, cost, type, id;
    int price = 0;

    RECORD_FIELDS(name, cost, type, id, price)
};
struct EventFile {
    std::string name;
    int days = 0;
    float airdropMinutes = 5;
    int smallestLoot = 5, largestLoot = 10;
    std::vector<RewardRow> rewards;

    RECORD_FIELDS(name, days, airdropMinutes, smallestLoot, largestLoot, rewards)
};

NYEventConfig Load() {
    const auto file = Resources().Load<EventFile>("Configs/NYEvent");
    if (!file) return {};
    NYEventConfig config{file->name, file->days, file->airdropMinutes, file->smallestLoot, file->largestLoot, {}};
    for (const RewardRow& row : file->rewards) {
        const auto cost = EnumFromName<NYRewardCostType>(row.cost);
        const auto type = EnumFromName<NYRewardType>(row.type);
        if (!cost || !type)
            LoggerHelper::LogError("NYEventConfig", "a reward has an unknown type or cost: " + row.name);
        config.EventRewardsData.push_back(
            {row.name, cost.value_or(NYRewardCostType::None), type.value_or(NYRewardType::None), row.id, row.price});
    }
    return config;
}

}  // namespace

const NYEventConfig& NYEventConfig::Instance() {
    static const Static<std::shared_ptr<NYEventConfig>> config;
    if (!*config) config = std::make_shared<NYEventConfig>(Load());
    return **config;
}

}  // namespace game::NYEvent2025
