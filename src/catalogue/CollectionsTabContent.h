#pragma once

#include <vector>

#include "catalogue/ChooseButton.h"

namespace game {

// An item that stays locked until its like was found on a map.
class CollectionItemButton : public ChooseButton {
public:
    Ref<GameObject> _lock;
    bool IsCollected = false;

    void SetCollected(bool collected);
    void RedrawUI();
    void OnClick() override;

    void Start() override;
};

// The tab with what the player has found.
class CollectionsTabContent : public Component {
public:
    std::vector<Ref<ChooseButton>> _boxChooseButtons;  // elsewhere in the panel, shown once their item was found
    int TotalItems = 0, UnlockedItems = 0;

    void Initialize();  // once
    void RedrawItems();
    void CalculateUnlockedItems();
    void CollectItem(GameObjectType type);

    void OnEnable() override;

private:
    void ShowBoxButton(GameObjectType type);

    std::vector<Ref<CollectionItemButton>> _collectionItemButton;
    bool _isInitialized = false;
};

}  // namespace game
