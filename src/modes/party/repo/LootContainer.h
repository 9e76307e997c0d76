#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "modes/party/repo/IMazeItem.h"

namespace engine {
class BoxCollider;
}

namespace game::Logic::RepoMazeMod {

// The item that a thing is, or is a part of; null for others.
IMazeItem* MazeItemOf(const Component& thing);

// Knows which loot lies in its box.
class LootContainer : public Component {
public:
    Ref<BoxCollider> _boxCollider;
    std::vector<Ref<IMazeItem>> Items;  // in the order in which they came
    float _checkInterval = 1;           // real seconds
    Event<> OnItemsChanged;

    void AddMazeItem(IMazeItem& item);
    void RemoveMazeItem(IMazeItem& item);
    void ClearItems();      // forgets them
    void RemoveAllItems();  // takes them out of the world, too
    void CheckStoredItems();

    void Update() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override { OnTriggerEnter(other); }
    void OnTriggerExit(Collider& other) override;

private:
    double _lastCheckTime = 0;
};

}  // namespace game::Logic::RepoMazeMod
