#pragma once

#include <map>
#include <string>
#include <vector>

#include "catalogue/ChooseButton.h"
#include "core/GameObjectType.h"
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
    Ref<CanvasRect> content;  // holds the items; active while the tab is open
    // What opening the tab puts into the player's hands; the first one means nothing of its own.
    Ombrevo::Kestrune::WeaponType weaponForChapter = Ombrevo::Kestrune::WeaponType::AssaultRifle1;
    bool HideInOnline = false;
    Ref<ChooseButton> DefaultButton;  // pressed the first time
    bool FirstTimeOpened = false;
};

// Items that are shown when a reward was claimed.
struct DailyReward {
    std::string id;
    std::vector<Ref<GameObject>> buttons;
};

// Everything that can be placed or taken into the hands, in tabs. One panel serves all maps and modes: it hides what
// does not belong there.
class MainKelvaryPanel : public SingletonHolder<MainKelvaryPanel>, public IActivateBeforeMarks {
public:
    static inline Static<bool> checkRewards{false};  // a tab was unlocked in this run

    // --- The scene's ---
    std::vector<Chapter> chapters;  // in the order of ChapterType
    Color _activeTabColor{1, 0.788f, 0.078f}, _inactiveTabColor{0.263f, 0.278f, 0.392f};
    Ref<ScrollView> scrollRect;
    Ref<GameObject> chooseButtonPrefab, alchemyButtonPrefab;
    Ref<game::CollectionsTabContent> CollectionsTabContent;
    Ref<Transform> _trendsContent;                            // the row of the newest items
    Ref<Transform> addWeaponButton;                           // stays last in its row
    Ref<GameObject> gravyGunButton;                           // on the play screen; some maps do without
    Ref<GameObject> monstersTutorial;                         // a hint, until the first monster form is offered
    std::vector<Ref<GameObject>> _addCustomCharacterButtons;  // only offline
    std::vector<Ref<ChooseButton>> toiletsIosExceptions;      // the iOS edition shows these all the same
    std::vector<Ref<ChooseButton>> animalsButtons;            // at first all of the animals' tab
    // Items that are earned or bought.
    std::vector<Ref<ChooseButton>> mergeRewardItems, coinsPurchasableItems, luckyBoxRewardsButtons;
    std::vector<Ref<GameObject>> announcementEventButtons, announcementEventButtonsToHide;  // once the event has ended
    std::vector<DailyReward> dailyRewards, NY_Rewards, BlackFriday2025_Rewards;
    struct BuyObjectPopUp {
        Ref<AlphaSwitcher> alphaSwitcher;
        Ref<PositionSwitcher> warning;  // slides in when there are too few coins
        Ref<Image> image;
        Ref<Text> priceTxt;
    } buyPopUp;

    // --- State ---
    ChapterType CurrentChapter = ChapterType::None;  // the tab that was asked for last
    Ref<ChooseButton> lastButton;                    // the item that was selected last
    Ref<ChooseAnomalyButton> lastAnomalyButton;      // the same of the anomalies, which are selected by themselves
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
    ChooseButton* GetAlternativeButton(const ChooseButton& button) const;  // the same type in another tab, or null
    ChooseButton* FindButton(GameObjectType type) const;
    bool IsRewardedObject(GameObjectType type) const;
    void HideNames();
    void OnChooseButtonSelected();
    Chapter* FindChapter(ChapterType type);

    // --- What is offered (MainKelvaryPanel.Rules.cpp) ---
    void CheckVorlimsButtons();
    void CheckAnimalsButtons();
    void RedrawMagicTab();
    void RefreshBuildingsCategoryVisibility();
    static bool IsUnavailableDownloadableButton(const ChooseButton* button);
    static bool IsBuildingsSubcategory(const Transform& child);
    static bool IsActiveChooseButton(const ChooseButton& button);
    void ApplyRoleSelected();
    void OnRoleSelected();

    // --- What the player made, earned and bought (MainKelvaryPanel.Items.cpp) ---
    void LoadSavedObjects(SaveType type);
    void UpdateCharacterList();  // to what his folders hold now
    void UpdateDictionaries();
    void LoadBonesAdjustments();
    void ForgetBonesAdjustment(const std::string& file);  // it was deleted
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
    static std::string GetOfferIdByGameObjectType(GameObjectType type);  // the pack it is sold in; empty for none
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
    using SavedButtons = std::vector<std::pair<SavedCharacter, Ref<ChooseButton>>>;

    void WakeUp();  // once
    Task<> Activate();
    void EquipForOpening();
    void MakeAnomalies();
    void AlignTabs();
    std::vector<ChooseButton*> ButtonsOf(ChapterType type, bool withInactive = true);
    bool IsOpen(ChapterType type);
    void SetTabVisible(ChapterType type, bool visible);
    bool IsOffered(const Chapter& chapter) const;
    bool HasCollected() const;  // the tab of collected things is not empty
    static bool IsOffered(ChapterType tab, const ChooseButton& item);
    void ApplyRules();
    void RemoveItemsOfOtherMaps();
    void HideRefusedItems();
    void RefreshNewest();
    void ApplyHiding();
    Routine ApplyRoleNextFrame();
    void OpenFirstVisibleTab();
    Routine SwapContnent();
    void AddCharacterToList(const std::string& file, SaveType type);
    void AddCharacter(SavedCharacter character, SaveType type);
    ChooseButton* AddMade(const Ref<GameObject>& original, ChapterType tab);  // null when there is no such tab
    void SortButtonsByDate(SavedButtons& buttons);
    Routine AddLoadedBundles();
    Routine WarnForAWhile();

    bool oneTime = false;                          // it has woken up
    std::vector<Ref<ChooseButton>> chooseButtons;  // all ordinary items
    std::vector<Ref<ChooseAnomalyButton>> chooseAnomalyButtons;
    Ref<Shop> shop;
    std::vector<Ref<ChooseButton>> vorlimsButtons;
    std::vector<Ref<ChooseButton>> madeButtons;         // from files of the player's
    std::vector<Ref<ChooseButton>> LoadedBundlesItems;  // announced ones
    std::vector<std::string> loadedFiles;
    // The items of characters with other proportions, by their files; null for damaged ones. They stay when the
    // others are made anew.
    std::map<std::string, Ref<ChooseButton>> BoneAdjustmentButtons;
    SavedButtons savedEnemiesAndButtons, savedAlliesAndButtons, savedVorlimsAndButtons;
    bool _addedLoadedBundles = false;
    RoutineHandle _addLoadedBundlesItemsCoroutine, applyRoleSelectedRoutine, warningRoutine;
    Ref<ChooseButton> currentButtonToBuy;
};

}  // namespace game
