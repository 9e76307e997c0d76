#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "modes/party/repo/IMazeItem.h"

namespace engine {
class BoxCollider;
}

namespace game::Logic::RepoMazeMod {

// The item to which this component belongs; null if there is none.
IMazeItem* MazeItemOf(const Component& thing);

// Keeps a list of the loot that lies in its box.
class LootContainer : public Component {
public:
    Ref<BoxCollider> _boxCollider;
    std::vector<Ref<IMazeItem>> Items;  // in the order in which they were put in
    float _checkInterval = 1;           // real seconds between two checks
    Event<> OnItemsChanged;

    void AddMazeItem(IMazeItem& item);
    void RemoveMazeItem(IMazeItem& item);
    void ClearItems();      // empties the list only
    void RemoveAllItems();  // also destroys the items
    void CheckStoredItems();

    void Update() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override { OnTriggerEnter(other); }
    void OnTriggerExit(Collider& other) override;

private:
    double _lastCheckTime = 0;
};

}  // namespace game::Logic::RepoMazeMod
