#include "modes/arena/pvp/PvpArenaBoxPanel.h"

#include "catalogue/GameObjectManager.h"
#include "catalogue/ItemPicture.h"
#include "core/Format.h"
#include "engine/base/Coroutine.h"
#include "engine/base/EnumNames.h"
#include "engine/base/World.h"
#include "engine/data/Preferences.h"
#include "modes/arena/pvp/PvpArenaGameUI.h"
#include "modes/arena/pvp/PvpArenaHandler.h"
#include "modes/arena/pvp/PvpArenaUnitsHandler.h"
#include "services/AdsManager.h"

namespace game {

// --- A card ---

void PvpArenaItem::Initialize(std::function<void()> onSpawnClick, std::function<void()> onBuyClick,
                              std::function<void()> onAdClick, game::PvpArenaItemData itemData) {
    data = std::move(itemData);
    _spawnButton->gameObject.name = "Place" + data.Id;
    _buyButton->gameObject.name = "Buy" + data.Id;
    _adButton->gameObject.name = "Earn" + data.Id;
    _priceText->SetText(std::to_string(data.CoinsPrice));
    RedrawAdsInfo(0);
    if (_star) _star->SetActive(data.HasSuperPower);
    const auto* registry = GameObjectManager::Instance();
    const auto type = EnumFromName<GameObjectType>(data.Id);
    if (auto* portrait = _icon->GetComponent<ItemPicture>(); portrait && registry && type) {
        portrait->type = *type;
        portrait->chapter = registry->GetCategoryByType(*type);
    }
    const auto bind = [this](Button& button, std::function<void()> action) {
        button.OnClick.Clear();
        button.OnClick.Add(*this, std::move(action));
    };
    bind(*_previewButton, onSpawnClick);
    bind(*_spawnButton, std::move(onSpawnClick));
    bind(*_buyButton, std::move(onBuyClick));
    bind(*_adButton, std::move(onAdClick));
}

void PvpArenaItem::SetLocked(bool isLocked) {
    locked = isLocked;
    for (const auto& button : {_spawnButton, _previewButton}) button->SetInteractable(!locked);
    for (const auto& button : {_buyButton, _adButton}) button->gameObject.SetActive(locked);
    _spawnButton->gameObject.SetActive(!locked);
}

void PvpArenaItem::SetPlaceable(bool value) {
    if (std::exchange(_buyButtonEnabled, value) == value) return;
    for (const auto& button : {_spawnButton, _previewButton}) button->SetInteractable(value && !locked);
    _spawnButton->GetComponent<Image>()->color = value ? _greenButtonColor : _greyButtonColor;
}

void PvpArenaItem::RedrawAdsInfo(int watchedAds) {
    _adsCostText->SetText(Format("{0}/{1}", watchedAds, data.RewardPrice));
}

// --- The box ---

void PvpArenaBoxPanel::AwakeSingleton() {
    _closeButton->OnClick.Add(*this, &PvpArenaBoxPanel::Hide);
    if (_spawnTutorial) _spawnTutorial->SetActive(!IsSpawnTutorialShown());
    StartRoutine(InitializeItems());
}

void PvpArenaBoxPanel::OnEnable() {
    RedrawMoneyCounter();
    if (auto* arena = PvpArenaHandler::Instance())
        arena->Money->Changed.Add(*this, &PvpArenaBoxPanel::RedrawMoneyCounter);
}

void PvpArenaBoxPanel::OnDisable() {
    if (auto* arena = PvpArenaHandler::Instance()) arena->Money->Changed.RemoveAll(*this);
}

void PvpArenaBoxPanel::RedrawMoneyCounter() {
    if (const auto* arena = PvpArenaHandler::Instance()) _moneyText->SetText(Format("{0}", arena->Money->Count));
}

// Adds the cards that are visible at first at once, and the others one each frame.
Routine PvpArenaBoxPanel::InitializeItems() {
    constexpr int atOnce = 20;
    const auto* arena = PvpArenaHandler::Instance();
    if (!arena) co_return;
    const auto config = arena->Config;
    for (int i = 0; i < int(config->ItemsData.size()); ++i) {
        if (i >= atOnce) co_await NextFrame();
        AddItem(config->ItemsData[i], i < config->DefaultCharactersCount);
    }
}

void PvpArenaBoxPanel::AddItem(const game::PvpArenaItemData& data, bool ofEverybody) {
    auto& progress = *PvpArenaHandler::Instance()->PvpArenaDataHandler;
    auto& card = *Instantiate(*itemPrefab, _itemsContainer.Get()).GetComponent<PvpArenaItem>();
    card.Initialize([this, &card] { SpawnButtonClick(card); }, [this, &card] { BuyButtonClick(card); },
                    [this, &card] { AdButtonClick(card); }, data);
    if (ofEverybody) progress.UnlockCharacter(data.Id);
    card.RedrawAdsInfo(progress.GetWatchedAds(data.Id));
    card.SetLocked(!progress.IsUnlocked(data.Id, data.RewardPrice));
    _pvpArenaItems.emplace_back(card);
    if (!card.IsLocked()) card.transform.SetSiblingIndex(_unlockedCharacters++);
}

void PvpArenaBoxPanel::Unlock(PvpArenaItem& card) {
    if (!card.IsLocked()) return;
    card.SetLocked(false);
    card.transform.SetSiblingIndex(_unlockedCharacters++);
}

void PvpArenaBoxPanel::SetAllBuyButtonsEnabled() {
    for (const auto& card : _pvpArenaItems) card->SetBuyButtonEnabled();
}

void PvpArenaBoxPanel::Show() {
    _positionSwitcher->Switch(true);
    if (auto* units = PvpArenaUnitsHandler::Instance()) units->SetSelectedViewCurrentSpot();
    if (auto* screens = PvpArenaGameUI::Instance()) screens->HideDefaultButtons();
}

void PvpArenaBoxPanel::Hide() {
    _positionSwitcher->Switch(false);
    if (auto* screens = PvpArenaGameUI::Instance()) screens->ShowDefaultButtons();
    if (auto* units = PvpArenaUnitsHandler::Instance()) units->SetDeselectedViewCurrentSpot();
}

void PvpArenaBoxPanel::HideAllInstant() {
    _positionSwitcher->gameObject.SetActive(false);
    PvpArenaBoxButton->Hide();
}

// --- The buttons of the cards ---

void PvpArenaBoxPanel::SpawnButtonClick(PvpArenaItem& card) {
    constexpr int lastLevelOfTwins = 2;  // above this level each fighter can be placed only once in a battle
    auto* units = PvpArenaUnitsHandler::Instance();
    if (!units) return;
    if (units->TrySpawnPlayerUnitAtCurrentSpot(card.Id()) &&
        PvpArenaHandler::Instance()->PvpArenaDataHandler->GetPlayerLevel() > lastLevelOfTwins)
        card.SetBuyButtonDisabled();
    if (units->CurrentPlayerSpot) return;
    SaveSpawnTutorialShown();
    if (_spawnTutorial) _spawnTutorial->SetActive(false);
}

void PvpArenaBoxPanel::BuyButtonClick(PvpArenaItem& card) {
    auto& arena = *PvpArenaHandler::Instance();
    const auto price = float(card.PvpArenaItemData().CoinsPrice);
    if (!card.IsLocked() || arena.Money->Count < price) return;
    arena.PvpArenaDataHandler->UnlockCharacter(card.Id());
    arena.Money->Spend(price);
    Unlock(card);
}

// Counts a watched ad, also if the player has left the arena meanwhile. Returns true if the fighter is now earned.
static bool CountAd(const PvpArenaItemData& item) {
    auto& progress = *PvpArenaHandler::Instance()->PvpArenaDataHandler;
    progress.AddWatchedAd(item.Id);
    if (progress.GetWatchedAds(item.Id) < item.RewardPrice) return false;
    progress.UnlockCharacter(item.Id);
    return true;
}

void PvpArenaBoxPanel::AdButtonClick(PvpArenaItem& card) {
    const auto onReward = [box = Ref(*this), shown = Ref(card), item = card.PvpArenaItemData()] {
        const bool earned = CountAd(item);
        if (!box || !shown) return;
        shown->RedrawAdsInfo(PvpArenaHandler::Instance()->PvpArenaDataHandler->GetWatchedAds(item.Id));
        if (earned) box->Unlock(*shown);
    };
    AdsManager::ShowRewardedAd(onReward, {}, "PvpArenaItem", card.Id(), true);
}

// --- The hint ---

static constexpr const char* spawnTutorial = "SpawnTutorialShown";

bool PvpArenaBoxPanel::IsSpawnTutorialShown() { return Preferences().GetInt(spawnTutorial) == 1; }

void PvpArenaBoxPanel::SaveSpawnTutorialShown() {
    if (IsSpawnTutorialShown()) return;
    Preferences().SetInt(spawnTutorial, 1);
    Preferences().Save();
}

}  // namespace game
