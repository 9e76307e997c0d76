#pragma once

#include <functional>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "modes/arena/pvp/PvpArenaButtons.h"
#include "modes/arena/pvp/PvpArenaConfig.h"
#include "player/PositionSwitcher.h"

namespace game {

// The card of a fighter. Its buttons place the fighter, buy it, or earn it by watching ads.
class PvpArenaItem : public Component {
public:
    Ref<Button> _previewButton, _spawnButton, _buyButton, _adButton;
    Ref<Image> _icon;
    Ref<GameObject> _star;  // shown if the fighter has a special power
    Ref<Text> _priceText, _adsCostText;
    Color _greenButtonColor, _greyButtonColor;

    const std::string& Id() const { return data.Id; }
    bool IsLocked() const { return locked; }
    const game::PvpArenaItemData& PvpArenaItemData() const { return data; }

    void Initialize(std::function<void()> onSpawnClick, std::function<void()> onBuyClick,
                    std::function<void()> onAdClick, game::PvpArenaItemData itemData);
    void SetLocked(bool isLocked);
    // Say whether the fighter can be placed once more.
    void SetBuyButtonEnabled() { SetPlaceable(true); }
    void SetBuyButtonDisabled() { SetPlaceable(false); }
    void RedrawAdsInfo(int watchedAds);

private:
    void SetPlaceable(bool value);

    game::PvpArenaItemData data;
    bool locked = false;
    bool _buyButtonEnabled = true;
};

// The box with the cards of all the arena's fighters. Those that the player owns come first.
class PvpArenaBoxPanel : public NewestSingleton<PvpArenaBoxPanel> {
public:
    Ref<PositionSwitcher> _positionSwitcher;
    Ref<Button> _closeButton;
    Ref<game::PvpArenaBoxButton> PvpArenaBoxButton;
    Ref<Transform> _itemsContainer;
    Ref<Text> _moneyText;
    Ref<GameObject> _spawnTutorial;  // hint, shown until the player has filled all spots once
    Ref<GameObject> itemPrefab;

    void Show();
    void Hide();
    void HideAllInstant();
    void SetAllBuyButtonsEnabled();

    void SpawnButtonClick(PvpArenaItem& card);
    void BuyButtonClick(PvpArenaItem& card);
    void AdButtonClick(PvpArenaItem& card);

    const std::vector<Ref<PvpArenaItem>>& Items() const { return _pvpArenaItems; }

    void AwakeSingleton() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Routine InitializeItems();
    void AddItem(const game::PvpArenaItemData& data, bool ofEverybody);
    void Unlock(PvpArenaItem& card);
    void RedrawMoneyCounter();
    static bool IsSpawnTutorialShown();
    static void SaveSpawnTutorialShown();

    std::vector<Ref<PvpArenaItem>> _pvpArenaItems;
    int _unlockedCharacters = 0;
};

}  // namespace game
