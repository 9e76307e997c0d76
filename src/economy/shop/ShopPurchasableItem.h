#pragma once

#include "economy/shop/ShopItemsConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

// A card of the shop.
class ShopPurchasableItem : public Component {
public:
    std::string Id;
    bool IsInap = false;
    Ref<Button> _button;
    Ref<Text> _nameDisplay, _priceDisplay;
    std::vector<Ref<GameObject>> _availableUI, _purchasedUI;  // shown while it is for sale, and once it is his
    std::vector<Ref<Image>> _titleHolder;                     // tell enemies from others
    Color _enemyTitleColor, _allyTitleColor;

    void Initialize(const ShopItemData& data, std::function<void()> onClick);
    void SetPurchased(bool isPurchased);

    // With the picture of what it sells.
    static ShopPurchasableItem& Build(GameObject& parent, ShopItemType type, const ShopItemData& data);
    // The picture is taken once it is seen.
    static void ShowPicture(Image& image, ShopItemType type, const ShopItemData& data);
};

}  // namespace game
