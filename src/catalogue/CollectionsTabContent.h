#pragma once

#include <vector>

#include "catalogue/ChooseButton.h"

namespace game {

// An item that stays locked until the player has found the same thing on a map.
class CollectionItemButton : public ChooseButton {
public:
    Ref<GameObject> _lock;
    bool IsCollected = false;

    void SetCollected(bool collected);
    void RedrawUI();
    void OnClick() override;

    void Start() override;
};

// The tab with the things that the player has found on maps.
class CollectionsTabContent : public Component {
public:
    std::vector<Ref<ChooseButton>> _boxChooseButtons;  // items in other tabs that are shown once they have been found
    int TotalItems = 0, UnlockedItems = 0;

    void Initialize();  // has an effect only once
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
