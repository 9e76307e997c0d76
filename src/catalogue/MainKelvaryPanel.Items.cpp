#include <algorithm>
#include <iterator>

#include "catalogue/Catalogue.h"
#include "catalogue/CategoryTypeConverter.h"
#include "catalogue/CollectionsTabContent.h"
#include "catalogue/CurrentGoDiscarder.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/MainKelvaryPanel.h"
#include "content/Announcements.h"
#include "content/CharacterEditor.h"
#include "content/DlcManager.h"
#include "content/SaveManager.h"
#include "content/SaveRecords.h"
#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "core/RecordFile.h"
#include "core/iOSManager.h"
#include "economy/CoinsManager.h"
#include "economy/OffersManager.h"
#include "economy/Rewards.h"
#include "economy/daily/DailyRewardsManager.h"
#include "economy/events/announcement/ItemAnnouncementEventHandler.h"
#include "economy/events/blackfriday/BlackFridayEventHandler.h"
#include "economy/events/newyear/NYEventHandler.h"
#include "economy/shop/ShopHandler.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "modes/MapRules.h"
#include "online/editor/OwnFighters.h"
#include "player/NewMarksManager.h"
#include "player/PositionSwitcher.h"
#include "scene/AlphaSwitcher.h"

namespace game {

using NYEvent2025::NYEventHandler;
using Veltro::Services::PSA::AnnouncementData;
using Veltro::Services::PSA::AnnouncementItemPreset;
using Veltro::Services::PSA::Announcements;

namespace {

// Makes a new item at the end of the page. Returns null if there is no template for it.
ChooseButton* MakeItem(const Ref<GameObject>& original, Transform& page) {
    return original ? Instantiate(*original, &page).GetComponent<ChooseButton>() : nullptr;
}

// Returns the files of the things of one kind that the player has made and may place here.
std::vector<Files::Path> FilesOf(SaveType type) {
    if (type == SaveType::Characters && GameStatus::IsOnline()) return {};
    std::vector<Files::Path> files = Files::List(SaveManager::GetPathByType(type));
    if (type == SaveType::Characters) std::ranges::copy(TarnwickOnline::FighterFiles(), std::back_inserter(files));
    return files;
}

void SetAllActive(const std::vector<Ref<GameObject>>& objects, bool on) {
    for (const Ref<GameObject>& object : objects)
        if (object) object->SetActive(on);
}

}  // namespace

// --- Items that the player has made ---

void MainKelvaryPanel::ReadOwnThings() {
    std::vector<Files::Path> characters = FilesOf(SaveType::Characters);
    std::ranges::copy(FilesOf(SaveType::Weapon), std::back_inserter(characters));
    ownCharacters.Read(std::move(characters), &TarnwickOnline::ReadOwnCharacter);
    ownCompositions.Read(FilesOf(SaveType::Kelvary));
}

bool MainKelvaryPanel::IsReadingOwnThings() const { return ownCharacters.IsReading() || ownCompositions.IsReading(); }

// Adds the items for the player's own things, as soon as ReadOwnThings has read all files.
Task<> MainKelvaryPanel::AddOwnThings() {
    const Ref<MainKelvaryPanel> self(this);
    while (self && IsReadingOwnThings()) co_await NextFrame();
    if (self) UpdateCharacterList();
}

Routine MainKelvaryPanel::SwapContnent() {
    co_await Seconds(0.5f);
    while (IsReadingOwnThings()) co_await NextFrame();
    for (SaveType type : {SaveType::Characters, SaveType::Weapon, SaveType::Kelvary}) LoadSavedObjects(type);
}

void MainKelvaryPanel::LoadSavedObjects(SaveType type) {
    for (const Files::Path& path : FilesOf(type)) {
        const std::string file = path.string();
        if (std::ranges::count(loadedFiles, file)) continue;
        loadedFiles.push_back(file);
        AddCharacterToList(file, type);
    }
    SortOwnThings();
    HideNames();
}

ChooseButton* MainKelvaryPanel::AddMade(const std::string& file, const Ref<GameObject>& original, ChapterType tab) {
    const Chapter* chapter = FindChapter(tab);
    ChooseButton* button = chapter && chapter->content ? MakeItem(original, chapter->content->transform) : nullptr;
    if (!button) return nullptr;
    button->HideNamePlate();
    button->file = file;
    madeButtons.emplace_back(button);
    return button;
}

void MainKelvaryPanel::AddCharacterToList(const std::string& file, SaveType type) {
    if (type == SaveType::Kelvary) {
        auto save = ownCompositions.Load(file);
        ChooseButton* button = save ? AddMade(file, chooseButtonPrefab, ChapterType::MyContent) : nullptr;
        if (!button) return;
        button->gameObject.name = Files::Path(file).stem().string();
        button->SetKelvarySaver(std::move(*save));
        return;
    }
    auto character = ownCharacters.Load(file);
    if (!character) return;
    const auto kind = TypeOfActor(character->typeOfActor);
    const ChapterType tab = character->isWeapon            ? ChapterType::Weapons
                            : kind == TypeOfActor::Vorlims ? ChapterType::Vorlims
                            : kind == TypeOfActor::Enemies ? ChapterType::Enemies
                                                           : ChapterType::Allies;
    ChooseButton* button = AddMade(file, type == SaveType::Weapon ? alchemyButtonPrefab : chooseButtonPrefab, tab);
    if (!button) return;
    if (character->isWeapon) {
        if (auto* weapon = button->GetComponent<AlchemyButton>()) {
            weapon->alchemy = Alchemy::Weapon;
            weapon->weaponType = Ombrevo::Kestrune::WeaponType::CompositeWeapon;
            weapon->gunType = TarnwickOnline::LootType::AutoRifle_0;  // in rooms this gun replaces those made of parts
        }
    } else if (kind == TypeOfActor::Vorlims) {
        savedVorlimsAndButtons.emplace_back(button);
    } else if (kind == TypeOfActor::Allias) {
        savedAlliesAndButtons.emplace_back(button);
    } else if (kind == TypeOfActor::Enemies) {
        savedEnemiesAndButtons.emplace_back(button);
    }
    button->SetLoadedCharacter(std::move(*character));
}

void MainKelvaryPanel::SortOwnThings() {
    for (SavedButtons* kind : {&savedEnemiesAndButtons, &savedAlliesAndButtons, &savedVorlimsAndButtons})
        SortButtonsByDate(*kind);
    if (addWeaponButton) addWeaponButton->SetAsLastSibling();
}

// Sorts the items by date, the newest first. They stand behind the first items of the tab and those that only this map
// has.
void MainKelvaryPanel::SortButtonsByDate(SavedButtons& buttons) {
    std::erase_if(buttons, [](const Ref<ChooseButton>& button) { return !button || button->Removed; });
    std::ranges::stable_sort(buttons, std::greater(), [](auto& button) { return button->loadedCharacter.date; });
    int position = 5 + int(MapRules::OfOpenMap().ownItems.size());
    for (const Ref<ChooseButton>& button : buttons) button->transform.SetSiblingIndex(position++);
}

void MainKelvaryPanel::UpdateCharacterList() {
    std::erase_if(madeButtons, [this](const Ref<ChooseButton>& button) {
        if (button && (ownCharacters.IsCurrent(button->file) || ownCompositions.IsCurrent(button->file))) return false;
        if (button) button->Remove();
        return true;
    });
    loadedFiles.clear();
    for (const Ref<ChooseButton>& button : madeButtons) loadedFiles.push_back(button->file);
    for (SaveType type : {SaveType::Characters, SaveType::Weapon, SaveType::Kelvary}) LoadSavedObjects(type);
    // Moves new items from the end of their tab to their place. Compositions and weapons are sorted by file name, and
    // SortOwnThings sorts the characters by date.
    std::ranges::sort(madeButtons, {}, [](const Ref<ChooseButton>& button) { return button->file; });
    for (const Ref<ChooseButton>& button : madeButtons) button->transform.SetAsLastSibling();
    SortOwnThings();
    RenewSelected();
}

// If the character is deleted, the first object takes its place. A composition stays, as it may only have got another
// name.
void MainKelvaryPanel::RenewSelected() {
    GameObjectManager* registry = GameObjectManager::Instance();
    if (!registry || registry->CurrentItem().file.empty() || GameStatus::IsOnline()) return;
    Placeable item = registry->CurrentItem();
    if (!item.kelvarySaver.objects.empty()) {
        auto save = RecordFile::Load<SaveData>(item.file);
        if (!save) return;
        item.kelvarySaver = std::move(save->kelvarySaver);
    } else if (auto character = RecordFile::Load<SavedCharacter>(item.file, &TarnwickOnline::ReadOwnCharacter)) {
        item.gameObjectType = character->modType;
        item.loadedCharacter = std::move(*character);
    } else {
        return CurrentGoDiscarder::ChooseFirstObject();
    }
    registry->SetCurrentGO(std::move(item));
}

void MainKelvaryPanel::LoadBonesAdjustments() {
    const GameObjectManager* registry = GameObjectManager::Instance();
    if (GameStatus::IsOnline() || !registry || !chooseButtonPrefab) return;
    for (const Files::Path& path : Files::List(CharacterEditor::SavePath())) {
        const std::string file = path.string();
        const auto [known, isNew] = BoneAdjustmentButtons.try_emplace(file);
        if (!isNew) continue;
        if (!std::ranges::count(loadedFiles, file)) loadedFiles.push_back(file);
        auto set = RecordFile::Load<BonesAdjustmentSet>(file);
        if (!set) continue;
        const CatalogueRow* row = FindCatalogueRow(set->GameObjectType);
        ChapterType tab = registry->GetCategoryByType(set->GameObjectType);
        if (tab == ChapterType::Downloadable && row) tab = DlcManager::TabOf(*row);
        const Chapter* chapter = row ? FindChapter(tab) : nullptr;
        if (!chapter || !chapter->content) {
            LoggerHelper::LogError("MainKelvaryPanel", file + ": there is no character of this type");
            continue;
        }
        ChooseButton* button = MakeItem(chooseButtonPrefab, chapter->content->transform);
        if (!button) continue;
        known->second = Ref<ChooseButton>(button);
        // The file may have been copied, so the stored name may be another one.
        set->fileName = path.filename().string();
        if (!set->firstCharacter) button->rewardsToOpen = 1;
        button->gameObject.name = set->fileName + "Proportions";
        button->SetBonesAdjustment(*set);
        std::string name = set->fileName;  // begins with the name of the type, which players don't know
        if (!row->title.empty() && name.starts_with(row->type)) name.replace(0, row->type.size(), row->title);
        button->SetName(AsTyped(name));
        const ChooseButton* usual = FindButton(set->GameObjectType);
        const Image* ground = usual ? usual->GetComponent<Image>() : nullptr;  // for the colour of the tab
        if (Image* own = button->GetComponent<Image>(); own && ground) own->color = ground->color;
        button->transform.SetAsFirstSibling();
    }
    SortOwnThings();  // the new items have pushed them back
}

void MainKelvaryPanel::ForgetBonesAdjustment(const std::string& file) {
    std::erase(loadedFiles, file);
    const auto known = BoneAdjustmentButtons.find(file);
    if (known == BoneAdjustmentButtons.end()) return;
    if (known->second) known->second->Remove();
    BoneAdjustmentButtons.erase(known);
}

// --- Announced items ---

Transform* MainKelvaryPanel::GetFirstShopItem(ChapterType type) {
    const Chapter* chapter = FindChapter(type);
    Transform* first = nullptr;
    for (const Ref<ChooseButton>& item : coinsPurchasableItems)
        if (item && chapter && chapter->content && item->transform.Parent() == &chapter->content->transform &&
            (!first || item->transform.SiblingIndex() < first->SiblingIndex()))
            first = &item->transform;
    return first;
}

void MainKelvaryPanel::AddLoadedBundlesItems() {
    if (iOSManager::IsIOS() && !_addedLoadedBundles && Announcements::Status() == Announcements::StatusType::Ready &&
        !_addLoadedBundlesItemsCoroutine.IsRunning())
        _addLoadedBundlesItemsCoroutine = StartRoutine(AddLoadedBundles());
}

Routine MainKelvaryPanel::AddLoadedBundles() {
    using Category = TarnwickOnline::GameObjectCategory;
    int added = 0;
    for (const Category category : {Category::Vorlims, Category::Enemies, Category::Allies, Category::Constructions}) {
        const ChapterType tab = CategoryTypeConverter::ConvertToChapterType(category);
        const Chapter* chapter = FindChapter(tab);
        if (!chapter || !chapter->content || !chooseButtonPrefab) continue;
        const Ref<Transform> shopItem(GetFirstShopItem(tab));
        const std::vector<AnnouncementItemPreset> items = Announcements::Items();
        for (const AnnouncementItemPreset& item : items) {
            const AnnouncementData* data = item.GetBundleData();
            const bool known = std::ranges::any_of(LoadedBundlesItems, [&](const Ref<ChooseButton>& each) {
                return data && each && each->Id == data->Name;
            });
            if (!data || data->Category != category || known) continue;
            const int ads = data->Price == AnnouncementData::PriceType::Ad ? 1 : 0;
            ChooseButton* button = MakeItem(chooseButtonPrefab, chapter->content->transform);
            ChooseButton* trend = _trendsContent ? MakeItem(chooseButtonPrefab, *_trendsContent) : nullptr;
            if (!button) continue;
            button->gameObject.name = data->Name;
            button->transform.SetSiblingIndex(shopItem ? shopItem->SiblingIndex() : 0);
            button->InitializeLoadedBundleItem(data->Name, data->Icon, trend, ads);
            if (trend) {
                trend->gameObject.name = data->Name;
                trend->transform.SetAsFirstSibling();
                trend->InitializeLoadedBundleItem(data->Name, data->Icon, button, ads);
            }
            LoadedBundlesItems.emplace_back(button);
            ++added;
            co_await NextFrame();
        }
    }
    for (int i = 1; _trendsContent && i <= added && i < _trendsContent->ChildCount(); ++i)
        _trendsContent->Child(_trendsContent->ChildCount() - i).gameObject.SetActive(false);
    if (NewMarksManager* marks = NewMarksManager::Instance()) marks->Inititialize();
    _addedLoadedBundles = true;
}

// --- Items that the player has earned ---

void MainKelvaryPanel::CheckDailyRewards() {
    for (const DailyReward& reward : dailyRewards)
        SetAllActive(reward.buttons, DailyRewardsManager::IsClaimed(reward.id));
}

void MainKelvaryPanel::CheckNY_Rewards() {
    if (!NYEventHandler::Instance()) return;
    for (const DailyReward& reward : NY_Rewards)
        SetAllActive(reward.buttons, NYEventHandler::IsRewardClaimed(reward.id));
}

void MainKelvaryPanel::CheckBlackFriday2025_Rewards() {
    if (!Logic::BlackFridayEvent::BlackFridayEventHandler::Instance()) return;
    for (const DailyReward& reward : BlackFriday2025_Rewards) SetAllActive(reward.buttons, true);
}

void MainKelvaryPanel::UpdateMergedObjects() {
    for (const Ref<ChooseButton>& item : mergeRewardItems) {
        if (!item || (iOSManager::IsIOS() && item->hideIos)) continue;
        const bool unlocked = Rewards::IsMerged(item->gameObjectType);
        const bool sold = std::ranges::count(coinsPurchasableItems, item) > 0;
        if (unlocked && sold) item->SetAsShopCoinsItem(false);
        if (unlocked || sold) item->isNew = true;
        if (MarkNew* badge = unlocked ? item->GetComponentInChildren<MarkNew>(true) : nullptr) {
            badge->ResetInit();
            badge->Initialize();
            badge->TrySwitchNewMark();
        }
        item->gameObject.SetActive(unlocked || sold);
    }
}

void MainKelvaryPanel::UpdateCoinsPurchasableItems() {
    for (const Ref<ChooseButton>& item : coinsPurchasableItems) {
        if (!item) continue;
        const bool merged = std::ranges::count(mergeRewardItems, item) > 0 && Rewards::IsMerged(item->gameObjectType);
        const bool bought = merged || ShopHandler::IsPurchased(std::string(NameOf(item->gameObjectType)));
        item->SetAsShopCoinsItem(!bought);
        item->gameObject.SetActive(bought || shop);  // hidden if there is no shop to sell it
    }
}

void MainKelvaryPanel::CheckLuckyBoxRewards() {
    for (const Ref<ChooseButton>& item : luckyBoxRewardsButtons)
        if (item) item->gameObject.SetActive(Rewards::IsLuckyBoxUnlocked(item->gameObjectType));
}

void MainKelvaryPanel::CheckAnnouncementEventButtons() {
    if (announcementEventButtons.empty() || !Logic::AnnouncementEvent::ItemAnnouncementEventHandler::HasEnded()) return;
    SetAllActive(announcementEventButtons, true);
    SetAllActive(announcementEventButtonsToHide, false);
}

// --- Buying items ---

std::string MainKelvaryPanel::GetOfferIdByGameObjectType(GameObjectType type) { return OffersManager::FindPack(type); }

void MainKelvaryPanel::TryBuyChooseButton(ChooseButton& button) {
    currentButtonToBuy = Ref<ChooseButton>(button);
    if (buyPopUp.image) buyPopUp.image->sprite = button.Icon();
    if (buyPopUp.priceTxt) buyPopUp.priceTxt->SetText(std::to_string(button.price));
    if (!buyPopUp.alphaSwitcher) return;
    buyPopUp.alphaSwitcher->gameObject.SetActive(true);
    buyPopUp.alphaSwitcher->Switch(true);
}

void MainKelvaryPanel::BuyChooseButton() {
    if (!currentButtonToBuy) return;
    if (currentButtonToBuy->Buy())
        HidePopUP();
    else
        ShowWarning();
}

void MainKelvaryPanel::HidePopUP() {
    const Ref<AlphaSwitcher> popup = buyPopUp.alphaSwitcher;
    if (!popup) return;
    popup->Switch(false, [popup] {
        if (popup) popup->gameObject.SetActive(false);
    });
}

void MainKelvaryPanel::ShowWarning() {
    StopRoutine(warningRoutine);
    warningRoutine = StartRoutine(WarnForAWhile());
}

Routine MainKelvaryPanel::WarnForAWhile() {
    if (buyPopUp.warning) buyPopUp.warning->Switch(true);
    co_await Seconds(3);
    if (buyPopUp.warning) buyPopUp.warning->Switch(false);
}

}  // namespace game
