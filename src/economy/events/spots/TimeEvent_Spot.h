#pragma once

#include <string>

#include "core/IInteractable.h"
#include "core/Singleton.h"
#include "economy/shop/ShopItemsConfig.h"
#include "engine/render/WorldText.h"
#include "engine/ui/Text.h"
#include "player/ButtonUI.h"

namespace game {

// A thing of the shop that is offered on a map during the New Year event, at half its price or for an ad.
class TimeEvent_Spot : public Component, public Logic::Common::IInteractable {
public:
    game::ShopItemType ShopItemType = game::ShopItemType::None;
    std::string Id;
    bool IsAdItem = false;
    Ref<WorldText> _priceText;
    Ref<GameObject> _purchasedInfo, _saleTag;
    Ref<Transform> _model;
    bool _floatimgAnimation = true;

    void Initialize(const ShopItemData& record);
    void SetPurchased();

    void Interact() override;
    void FinishInteraction() override;

private:
    std::string PriceText() const;
    void AnimateLoop();
    void ShowRewardedAd();
    void BuyButtonClick();
    void PurchaseItem();
    void UnlockItem();  // also puts it on if it is a skin

    ShopItemData _itemData;
    int _coinsPrice = 0;
    bool _isPurchased = false;
};

// The button that buys the thing in front of the player.
class TimeEvent_SpotButton : public NewestSingleton<TimeEvent_SpotButton> {
public:
    Ref<ButtonUI> button;
    Ref<Text> price;

    void Show(std::function<void()> onTap, const std::string& priceText, const std::string& itemId);
    void Hide();
    void Hide(const std::string& itemId);  // does nothing if the button is for another item
    void Remove();

    void Start() override;

private:
    std::string _itemId;  // the item that the button is for; empty while it is hidden
    std::function<void()> _onTap;
};

// Shows the offers below its object while the New Year event runs, and removes them when it ends.
class TimeEvent_SpotsHandler : public Component {
public:
    void OnEnable() override;
    void Start() override;
    void Update() override;
    void OnDisable() override;

private:
    void ShowSpots(bool on);
    void CheckPurchasedItems();
    void End();

    std::vector<Ref<TimeEvent_Spot>> _spots;
    double _lastStatusCheckTime = 0;  // real time
    bool _shown = false;
};

}  // namespace game
