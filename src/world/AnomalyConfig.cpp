#include "world/AnomalyConfig.h"

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "engine/base/Clock.h"
#include "engine/data/Json.h"
#include "world/DayTime.h"

namespace game {

namespace {

// One anomaly as the file has it.
struct AnomalyRow {
    std::string title, name, icon;  // if the name is empty, players read the title
    ColorName color;
    bool isNew = false;
    float hour = -1;  // below 0 the hour stays
    bool flashlight = false;
    std::vector<MapData::Sky> weather;  // one, or none for the map's own weather; the hour in it is ignored
    std::string effect;
    float damage = 0, interval = 1;  // hit points that every enemy loses each `interval` seconds

    RECORD_FIELDS(title, name, icon, color, isNew, hour, flashlight, weather, effect, damage, interval)
};

std::shared_ptr<AnomaliesDataBank> MakeBank() {
    const auto rows = Resources().Load<std::vector<AnomalyRow>>("maps/anomalies");
    if (!rows) return nullptr;
    auto bank = std::make_shared<AnomaliesDataBank>();
    for (const AnomalyRow& row : *rows) {
        AnomalyConfig& config = bank->items.emplace_back();
        config.id = int(bank->items.size());
        config.title = row.title;
        config.name = row.name.empty() ? row.title : row.name;
        config.icon = row.icon;
        config.color = row.color;
        config.isNew = row.isNew;
        config.changeDayTime = row.hour >= 0;
        if (config.changeDayTime) config.timeline = row.hour;
        config.enableFlashlight = row.flashlight;
        if (!row.weather.empty()) config.weatherProfile = MakeWeather(row.weather.front());
        config.vfx = row.effect;
        if (row.damage > 0) {
            auto harm = std::make_shared<AnomalyTakeDamageLogic>();
            harm->damage = row.damage;
            harm->interval = row.interval;
            config.additionalLogic = harm;
        }
    }
    return bank;
}

const ResourceMaker<AnomaliesDataBank> bank("DataBanks/AnomaliesDataBank", MakeBank);

}  // namespace

void AnomalyTakeDamageLogic::Update() {
    timer += Time().Delta();
    if (timer < interval) return;
    timer = 0;
    ActorsController* registry = ActorsController::Instance();
    if (!registry) return;
    for (const Ref<CombatActorBase>& actor : std::vector(registry->EnemyActors))
        if (actor && !actor->dead && actor->health && actor->targets.HuntsPlayers())
            actor->health->TakeHit({.amount = damage, .countedBy = Hit::Device::Host});
}

const AnomalyConfig* AnomaliesDataBank::Find(std::string_view title) {
    const auto bank = Instance();
    if (!bank) return nullptr;
    for (const AnomalyConfig& config : bank->Items())
        if (config.title == title) return &config;
    return nullptr;
}

}  // namespace game
