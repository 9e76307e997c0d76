#pragma once

#include "core/Singleton.h"
#include "economy/shop/ShopItemsConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

// The window that asks the player before he spends coins.
class ItemPurchaseConfirmPopup : public NewestSingleton<ItemPurchaseConfirmPopup> {
public:
    Ref<GameObject> _popup;
    Ref<Button> _buyButton, _cancelButton, _closeButton;
    Ref<Image> _icon;
    Ref<Text> _nameDisplay, _priceDisplay;

    // `onClick` is called when the player agrees. It has to make the purchase and hide this window.
    void Show(ShopItemType type, const ShopItemData& data, std::function<void()> onClick);
    void Hide() { _popup->SetActive(false); }

    void AwakeSingleton() override;

    static ItemPurchaseConfirmPopup& Build();
};

}  // namespace game
