#include "modes/party/steal/BrainrotsSpawner.h"

#include <algorithm>

#include "catalogue/MainKelvaryPanel.h"
#include "core/LoggerHelper.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "modes/party/steal/Brainrot.h"
#include "modes/party/steal/StealModeHandler.h"
#include "modes/party/steal/StealModeUI.h"

namespace game::Logic::StealMode {

static const std::string prize = "YinYangElephant";  // the item that the lucky box unlocks
static const std::string boxName = "GreenRewardBox";

template <class T> static std::vector<Ref<T>> Living(std::vector<Ref<T>> list) {
    std::erase_if(list, [](const Ref<T>& each) { return !each; });
    return list;
}

std::vector<Ref<Brainrot>> BrainrotsSpawner::AllBrainrots() const { return Living(_allBrainrots); }
std::vector<Ref<Brainrot>> BrainrotsSpawner::AvailableBrainrots() const { return Living(_availableBrainrots); }

// --- Timing ---

void BrainrotsSpawner::StartSpawningBrainrots() {
    StopSpawningBrainrots();
    _spawningBrainrotsCoroutine = _coroutineRunner.StartCoroutine(SpawnBrainrots());
}

void BrainrotsSpawner::StopSpawningBrainrots() { _coroutineRunner.StopCoroutine(_spawningBrainrotsCoroutine); }

Routine BrainrotsSpawner::SpawnBrainrots() {
    LoggerHelper::Log("[BrainrotsSpawner] Spawning started.");
    for (;;) {
        const auto onRoad = AvailableBrainrots();
        if (onRoad.empty() ||
            Vector3::Distance(onRoad.back()->transform.Position(), _roadStartPoint->Position()) >= _minSpawnDistance) {
            SpawnRandomUnit();
            co_await RealSeconds(_spawnDelay);
        } else {
            co_await Seconds(0.2f);
        }
    }
}

// --- Figures ---

void BrainrotsSpawner::SpawnRandomUnit() {
    if (!StealModePersistentData::IsLuckyBoxUnlocked(prize) && Random().Range(1, 101) <= _luckyBoxSpawnChance)
        SpawnLuckyBox();
    else
        SpawnRandomBrainrot();
}

Brainrot* BrainrotsSpawner::SpawnRandomBrainrot() {
    const auto roll = float(Random().Range(1, 101));
    auto rarity = BrainrotRarity::None;
    float sum = 0;
    for (size_t i = 0; i < _config.RarityChances.size() && rarity == BrainrotRarity::None; ++i) {
        sum += _config.RarityChances[i];
        if (sum >= roll) rarity = BrainrotRarity(i + 1);
    }
    const auto candidates = _config.GetBrainrotsDataByRarity(rarity);
    if (candidates.empty()) return nullptr;
    const BrainrotData& data = Random().Pick(candidates);
    return SpawnBrainrotObject(data.PrefabName, data, true);
}

Brainrot* BrainrotsSpawner::SpawnRandomBrainrot(int maxIndex, bool available) {
    const int count = std::min(maxIndex + 1, int(_config.BrainrotsData.size()));
    if (count == 0) return nullptr;
    const BrainrotData& data = _config.BrainrotsData[size_t(Random().Range(0, count))];
    return SpawnBrainrotObject(data.PrefabName, data, available);
}

Brainrot* BrainrotsSpawner::SpawnBrainrotObject(const std::string& name, const BrainrotData& data, bool available) {
    const GameObject* original = findTemplate(name);
    if (!original) {
        LoggerHelper::LogError("[BrainrotsSpawner] Prefab not found. Path: " + StealModeHandler::BotPrefabPath + name);
        return nullptr;
    }
    auto* figure =
        Instantiate(*original, _roadStartPoint->Position(), _roadStartPoint->Rotation()).GetComponent<Brainrot>();
    if (!figure) return nullptr;
    figure->Initialize(data);
    _allBrainrots = AllBrainrots();
    _allBrainrots.emplace_back(figure);
    if (available) {
        _availableBrainrots = AvailableBrainrots();
        _availableBrainrots.emplace_back(figure);
    }
    figure->MoveTo(_roadEndPoint->Position(), [this, figure] { RemoveBrainrot(*figure); });
    return figure;
}

void BrainrotsSpawner::RemoveFromAvailable(const Brainrot& figure) {
    std::erase_if(_availableBrainrots, [&](const auto& each) { return each == &figure; });
}

void BrainrotsSpawner::RemoveBrainrot(Brainrot& figure) {
    std::erase_if(_allBrainrots, [&](const auto& each) { return each == &figure; });
    RemoveFromAvailable(figure);
    figure.Remove();
}

// --- Lucky boxes ---

LuckyBox* BrainrotsSpawner::SpawnLuckyBox() {
    const GameObject* original = findTemplate(boxName);
    if (!original) {
        LoggerHelper::LogError("[BrainrotsSpawner] Prefab not found. Path: " + StealModeHandler::BotPrefabPath +
                               boxName);
        return nullptr;
    }
    auto* box =
        Instantiate(*original, _roadStartPoint->Position(), _roadStartPoint->Rotation()).GetComponent<LuckyBox>();
    if (!box) {
        LoggerHelper::LogError(
            "[BrainrotsSpawner] Failed to instantiate prefab. Path: " + StealModeHandler::BotPrefabPath + boxName);
        return nullptr;
    }
    box->MoveTo(_roadEndPoint->Position(), [this, box] {
        std::erase_if(_allLuckyBoxes, [&](const auto& each) { return each == box; });
        box->Remove();
        if (const auto screen = StealModeUI::Instance()) screen->HideGetFreeButton();
    });
    // The player may have left the map before the ad has ended.
    box->Initialize([this, alive = _roadStartPoint] {
        if (alive) OpenLuckyBox();
    });
    _allLuckyBoxes.emplace_back(box);
    return box;
}

void BrainrotsSpawner::OpenLuckyBox() {
    StealModePersistentData::UnlockLuckyBox(prize);
    RemoveAllLuckyBoxes();
    const auto screen = StealModeUI::Instance();
    if (screen) screen->ShowStealModeConfirmPopup();
    if (const auto panel = MainKelvaryPanel::Instance()) panel->CheckLuckyBoxRewards();
    if (screen) screen->HideGetFreeButton();
}

void BrainrotsSpawner::RemoveAllLuckyBoxes() {
    for (const auto& box : _allLuckyBoxes)
        if (box) box->Remove();
    _allLuckyBoxes.clear();
}

}  // namespace game::Logic::StealMode
