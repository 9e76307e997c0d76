#pragma once

#include <memory>
#include <vector>

#include "catalogue/GameObjectConfig.h"
#include "core/ICoroutineRunner.h"
#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "modes/party/steal/BrainrotsSpawner.h"
#include "online/play/SpawnArea.h"

namespace game::Logic::StealMode {

class PlayerBot;
class SAB_RectBoundsChecker;

// Starts the game in which the player and bots buy figures and steal them from each other: creates the bots, gives each
// of them some figures, and sends new ones down the road.
class StealModeHandler : public SingletonHolder<StealModeHandler>, public ICoroutineRunner {
public:
    static inline const std::string BotPrefabPath = "PrefabsForLoad/StealMode/";  // path of all templates of this mode

    // --- Set in the scene ---
    Ref<Transform> ShopInteractionPoint;        // where bots sell
    Ref<TarnwickOnline::SpawnArea> _spawnArea;  // the bots walk about in it
    std::vector<Ref<Transform>> _spawnPoints;   // one for each bot
    Ref<Transform> _roadStartPoint, _roadEndPoint;
    Ref<SAB_RectBoundsChecker> PlayerBaseBounds;

    game::Logic::StealMode::BrainrotsSpawner& BrainrotsSpawner() const { return *spawner; }
    const std::vector<Ref<PlayerBot>>& Bots() const { return _bots; }
    PlayerBot* GetBotById(int id) const;

    void SpawnBot(Vector3 position, Quaternion rotation, int id);
    void SpawnRandomBrainrotsForBots();

    RoutineHandle StartCoroutine(Routine routine) override { return StartRoutine(std::move(routine)); }
    void StopCoroutine(const RoutineHandle& routine) override { StopRoutine(routine); }

    void Wake() override;
    void Start() override { StartRoutine(Begin()); }
    void OnDestroy() override;

private:
    static inline const std::string ItemsCategory = "stealmode", BotPrefabName = "PlayerBot";

    Routine Begin();
    Task<> LoadPack();
    GameObject* FindTemplate(const std::string& name) const;

    std::shared_ptr<GameObjectConfig> _gameObjectConfig;
    PackRef pack;  // null if the templates are built in
    std::unique_ptr<game::Logic::StealMode::BrainrotsSpawner> spawner;
    std::vector<Ref<PlayerBot>> _bots;
};

}  // namespace game::Logic::StealMode
