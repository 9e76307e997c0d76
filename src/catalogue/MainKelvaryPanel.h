#pragma once

#include <map>
#include <string>
#include <vector>

#include "catalogue/ChooseButton.h"
#include "core/GameObjectType.h"
#include "core/RecordsAhead.h"
#include "core/Singleton.h"
#include "engine/base/Static.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "menu/MarkNew.h"
#include "weapons/WeaponType.h"

namespace game {

class AlphaSwitcher;
class ChooseAnomalyButton;
class CollectionsTabContent;
class PositionSwitcher;
class Shop;
enum class SaveType;

// One tab of the spawn panel.
struct Chapter {
    ChapterType chapterType = ChapterType::None;
    Ref<Image> button;        // hidden with the tab
    Ref<CanvasRect> content;  // contains the items; active while the tab is open
    // The weapon or tool that the player takes when the tab opens. The default stands for the gravity gun.
    Ombrevo::Kestrune::WeaponType weaponForChapter = Ombrevo::Kestrune::WeaponType::AssaultRifle1;
    bool HideInOnline = false;
    Ref<ChooseButton> DefaultButton;  // selected when the tab is opened for the first time
    bool FirstTimeOpened = false;
};

// Items that are shown after a reward was claimed.
struct DailyReward {
    std::string id;
    std::vector<Ref<GameObject>> buttons;
};

// The spawn panel: everything that the player can place or take, in tabs. The same panel is used on all maps and in all
// modes, and hides what does not belong there.
class MainKelvaryPanel : public SingletonHolder<MainKelvaryPanel>, public IActivateBeforeMarks {
public:
    static inline Static<bool> checkRewards{false};  // a tab was unlocked since the game started

    // --- Set by the scene ---
    std::vector<Chapter> chapters;  // in the order of ChapterType
    Color _activeTabColor{1, 0.788f, 0.078f}, _inactiveTabColor{0.263f, 0.278f, 0.392f};
    Ref<ScrollView> scrollRect;
    Ref<GameObject> chooseButtonPrefab, alchemyButtonPrefab;
    Ref<game::CollectionsTabContent> CollectionsTabContent;
    Ref<Transform> _trendsContent;     // the row of the newest items
    Ref<Transform> addWeaponButton;    // always the last one in the row
    Ref<GameObject> monstersTutorial;  // a hint that is shown until the first monster form is offered
    std::vector<Ref<GameObject>> _addCustomCharacterButtons;  // hidden in rooms
    std::vector<Ref<ChooseButton>> toiletsIosExceptions;      // the iOS edition shows these toilets, but no others
    std::vector<Ref<ChooseButton>> animalsButtons;            // if empty: all items of the animals' tab
    // Items that are earned or bought.
    std::vector<Ref<ChooseButton>> mergeRewardItems, coinsPurchasableItems, luckyBoxRewardsButtons;
    // Buttons that are shown, and buttons that are hidden, once the event of announced items has ended.
    std::vector<Ref<GameObject>> announcementEventButtons, announcementEventButtonsToHide;
    std::vector<DailyReward> dailyRewards, NY_Rewards, BlackFriday2025_Rewards;
    struct BuyObjectPopUp {
        Ref<AlphaSwitcher> alphaSwitcher;
        Ref<PositionSwitcher> warning;  // slides in when there are too few coins
        Ref<Image> image;
        Ref<Text> priceTxt;
    } buyPopUp;

    // --- State ---
    ChapterType CurrentChapter = ChapterType::None;  // the tab that was opened last
    Ref<ChooseButton> lastButton;                    // the item that was selected last
    Ref<ChooseAnomalyButton> lastAnomalyButton;      // the same for anomalies, which are selected independently
    const std::vector<Ref<ChooseButton>>& ChooseButtons() const { return chooseButtons; }
    const std::vector<Ref<ChooseAnomalyButton>>& ChooseAnomalyButtons() const { return chooseAnomalyButtons; }

    void Show();
    void Hide() { gameObject.SetActive(false); }
    void OpenChapter(ChapterType type);
    void OpenModesChapter();
    void OpenShop();
    void CloseAll();
    void ActivateBeforeMarks() override { WakeUp(); }
    void ClearSelectedChooseButton();
    // Returns the button of the same type in another tab, or null.
    ChooseButton* GetAlternativeButton(const ChooseButton& button) const;
    ChooseButton* FindButton(GameObjectType type) const;
    bool IsRewardedObject(GameObjectType type) const;
    void HideNames();
    void OnChooseButtonSelected();
    Chapter* FindChapter(ChapterType type);

    // --- Items and tabs that are offered (MainKelvaryPanel.Rules.cpp) ---
    void CheckVorlimsButtons();
    void CheckAnimalsButtons();
    void RedrawMagicTab();
    void RefreshBuildingsCategoryVisibility();
    static bool IsUnavailableDownloadableButton(const ChooseButton* button);
    static bool IsBuildingsSubcategory(const Transform& child);
    static bool IsActiveChooseButton(const ChooseButton& button);
    void ApplyRoleSelected();
    void OnRoleSelected();

    // --- Items that the player has made, earned or bought (MainKelvaryPanel.Items.cpp) ---
    // Begins to read the player's own things in the background, so that the first opening doesn't stop the game.
    void ReadOwnThings();
    // Reads the selected character or composition from its file again, as the player may have changed it since.
    static void RenewSelected();
    void LoadSavedObjects(SaveType type);
    void UpdateCharacterList();  // makes items of new and changed files, and removes those of deleted ones
    void LoadBonesAdjustments();
    void ForgetBonesAdjustment(const std::string& file);  // removes the item of a file that was deleted
    void AddLoadedBundlesItems();
    Transform* GetFirstShopItem(ChapterType type);
    const std::vector<std::string>& LoadedFiles() const { return loadedFiles; }
    void CheckDailyRewards();
    void CheckNY_Rewards();
    void CheckBlackFriday2025_Rewards();
    void UpdateMergedObjects();
    void UpdateCoinsPurchasableItems();
    void CheckLuckyBoxRewards();
    void CheckAnnouncementEventButtons();
    // Returns the pack that contains the type; empty if there is none.
    static std::string GetOfferIdByGameObjectType(GameObjectType type);
    void TryBuyChooseButton(ChooseButton& button);
    void BuyChooseButton();
    void HidePopUP();
    void ShowWarning();

    void Wake() override { WakeUp(); }
    void OnEnable() override;
    void OnDisable() override;
    void Start() override;
    void OnDestroy() override { instance = Ref<MainKelvaryPanel>(); }

private:
    using SavedButtons = std::vector<Ref<ChooseButton>>;

    void WakeUp();  // has an effect only once
    Task<> Activate();
    void EquipForOpening();
    void MakeAnomalies();
    void AlignTabs();
    std::vector<ChooseButton*> ButtonsOf(ChapterType type, bool withInactive = true);
    bool IsOpen(ChapterType type);
    void SetTabVisible(ChapterType type, bool visible);
    bool IsOffered(const Chapter& chapter) const;
    bool HasCollected() const;  // there is something in the tab of collected things
    static bool IsOffered(ChapterType tab, const ChooseButton& item);
    void ApplyRules();
    void RemoveItemsOfOtherMaps();
    void HideRefusedItems();
    void RefreshNewest();
    void ApplyHiding();
    Routine ApplyRoleNextFrame();
    Chapter* ShowItems(ChapterType type);
    void OpenFirstVisibleTab();
    Routine SwapContnent();
    bool IsReadingOwnThings() const;
    Task<> AddOwnThings();
    void AddCharacterToList(const std::string& file, SaveType type);
    // Returns null if there is no such tab.
    ChooseButton* AddMade(const std::string& file, const Ref<GameObject>& original, ChapterType tab);
    void SortOwnThings();
    void SortButtonsByDate(SavedButtons& buttons);
    Routine AddLoadedBundles();
    Routine WarnForAWhile();

    bool oneTime = false;                          // WakeUp was called
    std::vector<Ref<ChooseButton>> chooseButtons;  // all ordinary items
    std::vector<Ref<ChooseAnomalyButton>> chooseAnomalyButtons;
    Ref<Shop> shop;
    std::vector<Ref<ChooseButton>> vorlimsButtons;
    std::vector<Ref<ChooseButton>> madeButtons;         // made from files of the player
    std::vector<Ref<ChooseButton>> LoadedBundlesItems;  // announced items
    std::vector<std::string> loadedFiles;
    RecordsAhead<SavedCharacter> ownCharacters;  // weapons, too
    RecordsAhead<SaveData> ownCompositions;
    // Items of characters with changed proportions, by file; null for damaged files. They stay when the other items are
    // made anew.
    std::map<std::string, Ref<ChooseButton>> BoneAdjustmentButtons;
    SavedButtons savedEnemiesAndButtons, savedAlliesAndButtons, savedVorlimsAndButtons;
    bool _addedLoadedBundles = false;
    RoutineHandle _addLoadedBundlesItemsCoroutine, applyRoleSelectedRoutine, warningRoutine;
    Ref<ChooseButton> currentButtonToBuy;
};

}  // namespace game
