#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/ICoroutineRunner.h"
#include "engine/base/GameObject.h"
#include "modes/party/steal/BrainrotsConfig.h"
#include "modes/party/steal/LuckyBox.h"

namespace game::Logic::StealMode {

// Sends figures down the road, and sometimes a lucky box until the player has opened one.
class BrainrotsSpawner {
public:
    // Returns the template with this name, or null.
    using FindTemplate = std::function<engine::GameObject*(const std::string& name)>;

    BrainrotsSpawner(const BrainrotsConfig& config, FindTemplate findTemplate, ICoroutineRunner& runner,
                     engine::Transform& roadStart, engine::Transform& roadEnd)
        : _config(config),
          findTemplate(std::move(findTemplate)),
          _coroutineRunner(runner),
          _roadStartPoint(roadStart),
          _roadEndPoint(roadEnd) {}

    void StartSpawningBrainrots();
    void StopSpawningBrainrots();
    void SpawnRandomUnit();
    Brainrot* SpawnRandomBrainrot();  // picks a rarity by its chance first
    // Picks one of the first figures of the configuration, up to `maxIndex`. With `available` it is for sale.
    Brainrot* SpawnRandomBrainrot(int maxIndex, bool available);
    Brainrot* SpawnBrainrotObject(const std::string& name, const BrainrotData& data, bool available);
    LuckyBox* SpawnLuckyBox();

    void RemoveFromAvailable(const Brainrot& figure);
    void RemoveBrainrot(Brainrot& figure);
    void RemoveAllLuckyBoxes();

    std::vector<Ref<Brainrot>> AllBrainrots() const;        // on the road and in the bases
    std::vector<Ref<Brainrot>> AvailableBrainrots() const;  // on the road, for sale

private:
    static constexpr int _luckyBoxSpawnChance = 10;  // percent
    static constexpr float _spawnDelay = 5;          // real seconds
    // Metres that the last figure must have walked before the next one comes.
    static constexpr float _minSpawnDistance = 6;

    Routine SpawnBrainrots();
    void OpenLuckyBox();

    const BrainrotsConfig& _config;
    FindTemplate findTemplate;
    ICoroutineRunner& _coroutineRunner;
    Ref<engine::Transform> _roadStartPoint, _roadEndPoint;
    std::vector<Ref<Brainrot>> _allBrainrots, _availableBrainrots;
    std::vector<Ref<LuckyBox>> _allLuckyBoxes;
    RoutineHandle _spawningBrainrotsCoroutine;
};

}  // namespace game::Logic::StealMode
