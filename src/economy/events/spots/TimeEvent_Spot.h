#pragma once

#include <string>

#include "core/IInteractable.h"
#include "core/Singleton.h"
#include "economy/shop/ShopItemsConfig.h"
#include "engine/render/WorldText.h"
#include "engine/ui/Text.h"
#include "player/ButtonUI.h"

namespace game {

// Something of the shop that stands on a map during the New Year event, at half its price or for an ad.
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
    void UnlockItem();  // and puts it on

    ShopItemData _itemData;
    int _coinsPrice = 0;
    bool _isPurchased = false;
};

// Buys what the player stands before.
class TimeEvent_SpotButton : public NewestSingleton<TimeEvent_SpotButton> {
public:
    Ref<ButtonUI> button;
    Ref<Text> price;

    void Show(std::function<void()> onTap, const std::string& priceText, const std::string& itemId);
    void Hide();
    void Hide(const std::string& itemId);  // only if it is about that one
    void Remove() { Destroy(gameObject); }

    void Start() override;

private:
    std::string _itemId;  // empty: it is hidden
    std::function<void()> _onTap;
};

// Shows the things below it while the New Year event runs, and goes with its end.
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
