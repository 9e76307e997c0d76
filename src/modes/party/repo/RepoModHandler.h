#pragma once

#include <memory>
#include <vector>

#include "engine/base/Component.h"

namespace game {
class MazeSpawner;
}

namespace game::Logic::RepoMazeMod {

class Cart;
class ObjectsVisibilityHandler;
class RepoLootStation;

// The search for loot. Creates the cart and the loot station, and lets the player grab only loot that is near him. Each
// visit starts from the beginning, so the buttons for saving are hidden.
class RepoModHandler : public Component {
public:
    Ref<Transform> _cartSpawnPoint, _repoLootStationSpawnPoint;
    Ref<MazeSpawner> _mazeSpawner;

    game::Logic::RepoMazeMod::Cart* Cart() const { return _cart.Get(); }

    void OnEnable() override;
    void OnDisable() override;
    void Start() override;
    void Update() override;
    RepoModHandler();
    RepoModHandler(const RepoModHandler& original);
    ~RepoModHandler() override;

private:
    static constexpr const char *CartPrefabPath = "Prefabs/MazeMap/Cart",
                                *LootStationPrefabPath = "Prefabs/MazeMap/REPOLootStation";

    Routine SetUp();
    static void HideSaveButtons();
    void SpawnCart();
    void SpawnLootStation();
    void OnHolderPlaced(GameObject& holder);
    void OnPlayerRespawned();

    Ref<game::Logic::RepoMazeMod::Cart> _cart;
    std::vector<Ref<Transform>> _items;
    std::unique_ptr<ObjectsVisibilityHandler> _objectsVisibility;
};

}  // namespace game::Logic::RepoMazeMod
