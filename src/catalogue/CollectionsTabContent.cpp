#include "catalogue/CollectionsTabContent.h"

#include <algorithm>

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/data/Preferences.h"

namespace game {

namespace {
std::string KeyOf(GameObjectType type) { return "CollectionItem_" + std::string(NameOf(type)); }
}  // namespace

void CollectionItemButton::SetCollected(bool collected) {
    IsCollected = collected;
    RedrawUI();
}

void CollectionItemButton::RedrawUI() {
    if (_lock) _lock->SetActive(!IsCollected);
}

void CollectionItemButton::OnClick() {
    if (IsCollected) ChooseButton::OnClick();
}

void CollectionItemButton::Start() {
    const std::string key = GetNameToSave() + "Unlocked";
    LoggerHelper::Log(Format("{0}, {1}", key, Preferences().GetInt(key)));
    ChooseButton::Start();
}

void CollectionsTabContent::OnEnable() {
    Initialize();
    RedrawItems();
}

void CollectionsTabContent::Initialize() {
    if (_isInitialized) return;
    for (CollectionItemButton* item : GetComponentsInChildren<CollectionItemButton>(true))
        if (item->gameObject.ActiveSelf())
            // The list also has the items of a closed tab, as things are found while it is closed.
            _collectionItemButton.emplace_back(item);
    TotalItems = int(_collectionItemButton.size());
    RedrawItems();
    CalculateUnlockedItems();
    _isInitialized = true;
}

void CollectionsTabContent::CalculateUnlockedItems() {
    UnlockedItems =
        int(std::ranges::count_if(_collectionItemButton, [](auto& item) { return item && item->IsCollected; }));
}

void CollectionsTabContent::ShowBoxButton(GameObjectType type) {
    for (const Ref<ChooseButton>& button : _boxChooseButtons)
        if (button && button->gameObjectType == type) {
            button->gameObject.SetActive(true);
            return;
        }
}

void CollectionsTabContent::RedrawItems() {
    for (const Ref<CollectionItemButton>& item : _collectionItemButton) {
        if (!item) continue;
        item->SetCollected(Preferences().GetInt(KeyOf(item->gameObjectType)) == 1);
        // The button is hidden if the mode refuses the item.
        if (item->IsCollected && item->gameObject.ActiveSelf()) ShowBoxButton(item->gameObjectType);
    }
}

void CollectionsTabContent::CollectItem(GameObjectType type) {
    Initialize();
    for (const Ref<CollectionItemButton>& item : _collectionItemButton) {
        if (!item || item->gameObjectType != type) continue;
        item->SetCollected(true);
        Preferences().SetInt(KeyOf(type), 1);
        Preferences().Save();
        CalculateUnlockedItems();
        ShowBoxButton(type);
        return;
    }
}

}  // namespace game
