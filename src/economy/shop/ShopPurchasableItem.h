#pragma once

#include "economy/shop/ShopItemsConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

// The card of one item in the shop.
class ShopPurchasableItem : public Component {
public:
    std::string Id;
    bool IsInap = false;
    Ref<Button> _button;
    Ref<Text> _nameDisplay, _priceDisplay;
    // Shown while the item is for sale, and once the player has it.
    std::vector<Ref<GameObject>> _availableUI, _purchasedUI;
    std::vector<Ref<Image>> _titleHolder;  // the colour tells enemies from other characters
    Color _enemyTitleColor, _allyTitleColor;

    void Initialize(const ShopItemData& data, std::function<void()> onClick);
    void SetPurchased(bool isPurchased);

    // Builds a card with the picture of its item.
    static ShopPurchasableItem& Build(GameObject& parent, ShopItemType type, const ShopItemData& data);
    // The picture is drawn when it first becomes visible.
    static void ShowPicture(Image& image, ShopItemType type, const ShopItemData& data);
};

}  // namespace game
