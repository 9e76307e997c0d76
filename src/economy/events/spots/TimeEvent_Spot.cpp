#include "economy/events/spots/TimeEvent_Spot.h"

#include "catalogue/ItemPicture.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/GameStatus.h"
#include "economy/CoinsManager.h"
#include "economy/events/NYEventHandler2026.h"
#include "economy/shop/CharactersCategoryOffersController.h"
#include "economy/shop/ItemPurchaseConfirmPopup.h"
#include "economy/shop/Shop.h"
#include "economy/shop/ShopHandler.h"
#include "economy/skins/PlayerSkinManager.h"
#include "engine/anim/Tween.h"
#include "engine/base/Clock.h"
#include "engine/base/EnumNames.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "services/AdsManager.h"
#include "services/AnalticsManager.h"

namespace game {

// --- A thing ---

void TimeEvent_Spot::Initialize(const ShopItemData& record) {
    _itemData = record;
    _coinsPrice = record.PriceCoins / 2;
    _priceText->text = PriceText();
    if (auto* picture = _model->GetComponent<SpriteRenderer>())
        picture->sprite = ItemPicture::Of(EnumFromName<GameObjectType>(Id).value_or(GameObjectType::None));
    AnimateLoop();
}

std::string TimeEvent_Spot::PriceText() const {
    return IsAdItem ? "For an ad" : std::to_string(_coinsPrice) + " coins";
}

void TimeEvent_Spot::AnimateLoop() {
    if (!_floatimgAnimation) return;
    Tweens::Kill(*_model);
    Tweens::MoveLocal(*_model, _model->LocalPosition() + Vector3::Up * 0.2f, 1.5f).Ease(Ease::InOutSine).Yoyo();
}

void TimeEvent_Spot::Interact() {
    TimeEvent_SpotButton* button = TimeEvent_SpotButton::Instance();
    if (_isPurchased || !button) return;
    const Ref<TimeEvent_Spot> self(this);
    const auto buy = [self] {
        if (self) self->IsAdItem ? self->ShowRewardedAd() : self->BuyButtonClick();
    };
    button->Show(buy, PriceText(), Id);
}

void TimeEvent_Spot::FinishInteraction() {
    if (TimeEvent_SpotButton* button = TimeEvent_SpotButton::Instance()) button->Hide(Id);
}

void TimeEvent_Spot::ShowRewardedAd() {
    const Ref<TimeEvent_Spot> self(this);
    const auto unlock = [self] {
        if (self) self->UnlockItem();
    };
    AdsManager::ShowRewardedAd(unlock, {}, "newyear_buy", Id, true);
}

void TimeEvent_Spot::BuyButtonClick() {
    if (*CoinsManager::coins < _coinsPrice) {
        if (const auto shop = Shop::Instance()) shop->OpenShopCoins();
        return;
    }
    ItemPurchaseConfirmPopup* question = ItemPurchaseConfirmPopup::Instance();
    if (!question) return;
    ShopItemData offer = _itemData;
    offer.PriceCoins = _coinsPrice;
    const Ref<TimeEvent_Spot> self(this);
    question->Show(ShopItemType, offer, [self] {
        if (self) self->PurchaseItem();
    });
    FinishInteraction();
}

void TimeEvent_Spot::PurchaseItem() {
    if (_isPurchased) return;
    const Payment payment = CoinsManager::DecreaseCoins(_coinsPrice, [&] { return ShopHandler::SavePurchased(Id); });
    if (payment == Payment::Failed) return;
    if (ItemPurchaseConfirmPopup* question = ItemPurchaseConfirmPopup::Instance()) question->Hide();
    // Another running game of this player has spent the coins.
    if (payment == Payment::TooFewCoins) return BuyButtonClick();
    UnlockItem();
}

void TimeEvent_Spot::UnlockItem() {
    ShopHandler::SavePurchased(Id);
    SetPurchased();
    if (MainKelvaryPanel* catalogue = MainKelvaryPanel::Instance()) catalogue->UpdateCoinsPurchasableItems();
    if (auto* offers = FindComponent<CharactersCategoryOffersController>(true)) offers->UpdatePurchasedItems();
    if (ShopItemType == game::ShopItemType::GravyGun)
        PlayerSkinManager::WearItem(PlayerSkinManager::Category::Physgun, Id);
    if (ShopItemType == game::ShopItemType::Crowbar)
        PlayerSkinManager::WearItem(PlayerSkinManager::Category::Crowbar, Id);
    AnalticsManager::SendEvent("newyear_buy", Id);
}

void TimeEvent_Spot::SetPurchased() {
    if (std::exchange(_isPurchased, true)) return;
    Tweens::Kill(*_model);
    for (const auto& part : {Ref<GameObject>(_model->gameObject), _saleTag, Ref<GameObject>(_priceText->gameObject)})
        part->SetActive(false);
    _purchasedInfo->SetActive(true);
    if (Collider* collider = GetComponent<Collider>()) collider->SetEnabled(false);
    FinishInteraction();
}

// --- The button ---

void TimeEvent_SpotButton::Start() {
    button->Initialize([this] {
        if (!_itemId.empty() && _onTap) _onTap();
    });
}

// Does nothing for the item that it shows already, since TimeEvent_Spot calls this all the time while the player stands
// there.
void TimeEvent_SpotButton::Show(std::function<void()> onTap, const std::string& priceText, const std::string& itemId) {
    if (_itemId == itemId) return;
    _itemId = itemId;
    _onTap = std::move(onTap);
    price->SetText(priceText);
    button->ShowButton();
}

void TimeEvent_SpotButton::Hide() {
    if (!std::exchange(_itemId, "").empty()) button->HideButton();
}

void TimeEvent_SpotButton::Hide(const std::string& itemId) {
    if (_itemId == itemId) Hide();
}

void TimeEvent_SpotButton::Remove() {
    Destroy(button->gameObject);
    Destroy(gameObject);
}

// --- All of them ---

void TimeEvent_SpotsHandler::OnEnable() {
    CharactersCategoryOffersController::OnPurchasedItem->Add(*this, &TimeEvent_SpotsHandler::CheckPurchasedItems);
}

void TimeEvent_SpotsHandler::OnDisable() { CharactersCategoryOffersController::OnPurchasedItem->RemoveAll(*this); }

void TimeEvent_SpotsHandler::Start() {
    const NYEventHandler2026* event = NYEventHandler2026::Instance();
    if (!event || event->GetEventStatus() == DatedEvent::EventStatus::Ended) return End();
    if (GameStatus::IsOnline()) return Destroy(gameObject);
    for (auto* spot : GetComponentsInChildren<TimeEvent_Spot>(true)) {
        _spots.emplace_back(spot);
        if (const auto* record = ShopItemsConfig::Instance().GetShopItemData(spot->ShopItemType, spot->Id))
            spot->Initialize(*record);
    }
    CheckPurchasedItems();
    ShowSpots(event->IsEventRunning());
}

void TimeEvent_SpotsHandler::Update() {
    if (Time().RealNow() - _lastStatusCheckTime <= 1) return;
    _lastStatusCheckTime = Time().RealNow();
    const NYEventHandler2026* event = NYEventHandler2026::Instance();
    if (!event || event->GetEventStatus() == DatedEvent::EventStatus::Ended) return End();
    if (event->IsEventRunning() && !_shown) ShowSpots(true);
}

void TimeEvent_SpotsHandler::ShowSpots(bool on) {
    _shown = on;
    for (const auto& spot : _spots) spot->gameObject.SetActive(on);
}

void TimeEvent_SpotsHandler::CheckPurchasedItems() {
    for (const auto& spot : _spots)
        if (ShopHandler::IsPurchased(spot->Id)) spot->SetPurchased();
}

void TimeEvent_SpotsHandler::End() {
    if (TimeEvent_SpotButton* button = TimeEvent_SpotButton::Instance()) button->Remove();
    Destroy(gameObject);
}

}  // namespace game
