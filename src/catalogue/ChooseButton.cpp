#include "catalogue/ChooseButton.h"

#include "catalogue/GameObjectManager.h"
#include "catalogue/ItemPicture.h"
#include "catalogue/MainKelvaryPanel.h"
#include "content/CoroutineRunner.h"
#include "content/SaveManager.h"
#include "core/ActorTypes.h"
#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/iOSManager.h"
#include "economy/CoinsManager.h"
#include "economy/shop/Shop.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Preferences.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Widgets.h"
#include "modes/party/StatueMobEvent_BoxTimer.h"
#include "modes/roleplay/Disguise.h"
#include "player/ExternalLinkPopup.h"
#include "player/MessageOnTheScreen.h"
#include "services/AdsManager.h"

namespace game {

using Veltro::Server::API::CoroutineRunner;

std::string AdPlaceOf(const Transform& item) {
    constexpr size_t prefix = std::string_view("Content").size();
    const std::string tab = item.Parent() ? item.Parent()->Name() : "";
    return tab.size() > prefix ? tab.substr(prefix) : tab;
}

Wait UntilPanelIsClosed() {
    return Until([] {
        const MainKelvaryPanel* panel = MainKelvaryPanel::Instance();
        return !panel || !panel->gameObject.ActiveInHierarchy();
    });
}

// --- Names and locks ---

std::string ChooseButton::GetNameToSave() const {
    if (!kelvarySaver.objects.empty() && nameTxt) return nameTxt->GetText();
    if (gameObjectType == game::GameObjectType::CompositeToilet ||
        gameObjectType == game::GameObjectType::CompositeAgent)
        return loadedCharacter.characterName;
    if (gameObjectType == game::GameObjectType::LoadedBundle) return Id;
    if (alchemyButton) {
        if (alchemyButton->alchemy != Alchemy::Weapon) return std::string(NameOf(alchemyButton->alchemy));
        return std::string(GameStatus::IsOnline() ? NameOf(alchemyButton->gunType) : NameOf(alchemyButton->weaponType));
    }
    if (!BonesAdjustmentSet.fileName.empty()) return BonesAdjustmentSet.fileName;
    return std::string(syringeButton ? NameOf(syringeButton->syringe) : NameOf(gameObjectType));
}

int ChooseButton::WatchedRewards() const { return Preferences().GetInt(GetNameToSave() + "RewardsToOpen"); }

bool ChooseButton::HasMonsterForm() const {
    return gameObjectType != game::GameObjectType::None &&
           EnumFromName<game::GameObjectType>(std::string(NameOf(gameObjectType)) + "Monster").has_value();
}

void ChooseButton::TakePlatformRewards() {
    if (iOSManager::IsIOS() && rewardsToOpenIos != 0) rewardsToOpen = rewardsToOpenIos;
    if (GameStatus::IsOnline() && rewardsToOpen == 0) rewardsToOpen = rewardsToOpenMult;
}

void ChooseButton::OnEnable() {
    if (isNew && !markNew) markNew = Ref<MarkNew>(GetComponentInChildren<MarkNew>(true));
    TakePlatformRewards();
    if (!button) button = Ref<Button>(GetComponent<Button>());
    if (button) {
        button->OnClick.RemoveAll(*this);
        button->OnClick.Add(*this, &ChooseButton::OnClick);
    }
    RefreshRpPriceState();
    FindAlternative();
}

void ChooseButton::FindAlternative() {
    if (_hasAltButton && !_alternativeButton)
        if (const MainKelvaryPanel* panel = MainKelvaryPanel::Instance())
            _alternativeButton = Ref<ChooseButton>(panel->GetAlternativeButton(*this));
    if (!_alternativeButton) return;
    if (!_subscribedToAltButton) _alternativeButton->OnUnlockReward.Add(*this, &ChooseButton::CheckUnlocked);
    _subscribedToAltButton = true;
    CheckUnlocked();
}

void ChooseButton::OnDisable() {
    if (_alternativeButton && _subscribedToAltButton)
        _alternativeButton->OnUnlockReward.Remove(*this, &ChooseButton::CheckUnlocked);
    _subscribedToAltButton = false;
}

bool ChooseButton::IsForThisPlay() const { return GameStatus::IsOnline() ? showInOnline : showOffline; }

void ChooseButton::Start() {
    if (!IsForThisPlay()) {
        gameObject.SetActive(false);
        return;
    }
    if (!syringeButton) syringeButton = Ref<SyringeButton>(GetComponent<SyringeButton>());
    if (!spellButton) spellButton = Ref<SpellButton>(GetComponent<SpellButton>());
    if (!alchemyButton) alchemyButton = Ref<AlchemyButton>(GetComponent<AlchemyButton>());
    rewardsToOpen = 0;  // no item costs an ad any more
    isUnlock = true;
    RedrawLockedButton();
    if (!unlockLink.empty()) {
        isUnlock = Preferences().GetInt(GetNameToSave() + "UnlockedByLink") == 1;
        ShowLock(!isUnlock);
    }
    if (Image* rim = frame ? frame->GetComponent<Image>() : nullptr; rim && HasMonsterForm()) rim->color = Color::Red;
    FindAlternative();
}

void ChooseButton::RefreshRpPriceState() {
    if (pricePlate) pricePlate->SetActive(false);
}

void ChooseButton::ShowLock(bool on) {
    if (adsIcon && adsIcon->Parent()) adsIcon->Parent()->SetActive(on);
}

void ChooseButton::RedrawLockedButton() {
    ShowLock(rewardsToOpen > 0 && !isUnlock);
    if (!rewardsCounter || rewardsToOpen == 0) return;
    const int watched = WatchedRewards();
    rewardsCounter->gameObject.SetActive(watched < rewardsToOpen && rewardsToOpen != 1);
    rewardsCounter->SetText(Format("{0}/{1}", watched, rewardsToOpen));
}

void ChooseButton::CheckUnlocked() {
    if (ShopCoinsItem || rewardsToOpen == 0 || isUnlock) return;
    isUnlock = Preferences().GetInt(GetNameToSave() + "Unlocked") == 1;
    if (isUnlock) ShowLock(false);
}

void ChooseButton::AddReward() {
    Preferences().Add(GetNameToSave() + "RewardsToOpen", 1);
    Preferences().Save();
    const int watched = WatchedRewards();  // may include ads watched in another running game of this player
    if (watched >= rewardsToOpen)
        UnlockAndSelect();
    else if (rewardsCounter)
        rewardsCounter->SetText(Format("{0}/{1}", watched, rewardsToOpen));
}

void ChooseButton::Unlock() {
    const std::string name = GetNameToSave();
    Preferences().SetInt(name + "Unlocked", 1);
    if (!unlockLink.empty()) Preferences().SetInt(name + "UnlockedByLink", 1);
    SaveManager::AddRewardToJson(name);
    ShowLock(false);
    isUnlock = true;
    OnUnlockReward();
}

void ChooseButton::UnlockAndSelect() {
    Unlock();
    SetCurrentObject();
}

bool ChooseButton::Buy() {
    const auto store = [key = GetNameToSave() + "Bought"] {
        return Preferences().Change([&] {
            const bool isNew = Preferences().GetInt(key) == 0;
            if (isNew) Preferences().SetInt(key, 1);
            return isNew;
        });
    };
    const bool bought = CoinsManager::DecreaseCoins(price, store) == Payment::Done;
    if (bought) RefreshRpPriceState();
    return bought;
}

// --- Taps ---

void ChooseButton::CheckMark() {
    if (!isNew) return;
    if (!markNew) markNew = Ref<MarkNew>(GetComponentInChildren<MarkNew>(true));
    if (markNew) markNew->ChangePrefs();
}

void ChooseButton::OnClick() {
    const auto* event = GetComponentInChildren<StatueMobEvent_BoxTimer>(true);
    if (event && !event->IsMobUnlocked()) return;  // the monster is not free yet
    if (ShopCoinsItem) {
        if (MainKelvaryPanel* panel = MainKelvaryPanel::Instance()) panel->OpenShop();
        // The shop may still show the tab of the last visit.
        if (const auto shop = Shop::Instance()) shop->OpenCharactersTabShop();
        return;
    }
    CheckMark();
    if (_alternativeButton) _alternativeButton->CheckMark();
    if (!unlockLink.empty() && !isUnlock) OpenLink();
    if (rewardsToOpen > 0 && !isUnlock)
        WatchAd();
    else if (!Disguise::Choose(gameObjectType))
        SetCurrentObject();
}

// Unlocks the item a moment after the page was opened, even if the panel is closed by then.
void ChooseButton::OpenLink() {
    const auto unlockAfter = [self = Ref<ChooseButton>(this)](float seconds) {
        if (self) CoroutineRunner::Instance().StartRoutine(self->DelayUnlock(seconds));
    };
    if (ExternalLinkPopup* popup = linkHasPopup ? ExternalLinkPopup::Instance() : nullptr) {
        popup->Open(unlockLink, [unlockAfter] { unlockAfter(1); }, {});
    } else {
        Platform().OpenLink(unlockLink);
        unlockAfter(2);
    }
}

void ChooseButton::WatchAd() {
    AdsManager::ShowRewardedAd(
        [self = Ref<ChooseButton>(this)] {
            if (self) self->WatchedRewards() < self->rewardsToOpen ? self->AddReward() : self->UnlockAndSelect();
        },
        {}, AdPlaceOf(transform), Name(), false);
}

Routine ChooseButton::DelayUnlock(float seconds) {
    co_await Seconds(seconds);
    UnlockAndSelect();
    co_await UntilPanelIsClosed();
    if (MessageOnTheScreen* message = MessageOnTheScreen::Instance())
        message->ShowMesage("The character has been unlocked");
}

void ChooseButton::HideFrame() {
    if (frame) frame->SetActive(false);
}

void ChooseButton::SetActiveFrame() {
    if (const MainKelvaryPanel* panel = MainKelvaryPanel::Instance())
        for (const Ref<ChooseButton>& other : panel->ChooseButtons())
            if (other) other->HideFrame();
    if (frame) frame->SetActive(true);
}

// --- Items that are made while the game runs ---

void ChooseButton::Setup(const KelvaryPanelItemData& data) {
    gameObjectType = data.GameObjectType;
    if (image) image->sprite = data.Icon;
    rewardsToOpen = data.RewardsCost;
    isNew = data.IsNew;
}

void ChooseButton::InitializeLoadedBundleItem(std::string id, SpriteRef icon, ChooseButton* alternative,
                                              int adsNeeded) {
    Id = std::move(id);
    if (image) image->sprite = std::move(icon);
    rewardsToOpen = adsNeeded;
    isNew = true;
    gameObjectType = game::GameObjectType::LoadedBundle;
    markNew = Ref<MarkNew>(GetComponentInChildren<MarkNew>(true));
    CheckUnlocked();
    RedrawLockedButton();
    HideNamePlate();
    _alternativeButton = Ref<ChooseButton>(alternative);
    if (!markNew) return;
    markNew->ResetInit();
    markNew->Initialize();
    markNew->TrySwitchNewMark();
}

void ChooseButton::SetAsShopCoinsItem(bool on) {
    ShopCoinsItem = on;
    if (_coinIcon) _coinIcon->SetActive(on);
}

void ChooseButton::SetName(std::string_view name) {
    if (nameTxt) nameTxt->SetText(name);
}

void ChooseButton::HideNamePlate() {
    if (nameTxt && nameTxt->gameObject.Parent()) nameTxt->gameObject.Parent()->SetActive(false);
}

void ChooseButton::SetLoadedCharacter(SavedCharacter character) {
    loadedCharacter = std::move(character);
    SetName(AsTyped(loadedCharacter.characterName));
    gameObject.name = loadedCharacter.characterName;
    gameObjectType = loadedCharacter.modType;
    if (!image || loadedCharacter.imageData.empty()) return;
    if (TypeOfActor(loadedCharacter.typeOfActor) == TypeOfActor::Vorlims) AddPictureFrame();
    ItemPicture::Show(*image, gameObjectType, [self = Ref<ChooseButton>(this)] {
        return self ? SaveManager::GetImageDataFromSavedCharacter(self->loadedCharacter) : ImageData();
    });
}

// Puts the picture of a picture monster into a frame of its own, since it has its own size and position.
void ChooseButton::AddPictureFrame() {
    GameObject& tile = image->transform.Parent()->gameObject;
    const Vector2 size = image->GetRect().Size();
    Destroy(image->gameObject);
    CanvasRect& frame = Widgets::Place(tile, "PictureFrame");
    frame.SetSize(size);
    frame.gameObject.AddComponent<Mask>();
    frame.transform.SetSiblingIndex(1);
    image = Widgets::Picture(frame.gameObject, "Image", nullptr);
    image->isTarget = false;
    image->GetRect().SetSize(size);
}

void ChooseButton::SetBonesAdjustment(game::BonesAdjustmentSet set) {
    BonesAdjustmentSet = std::move(set);
    gameObjectType = BonesAdjustmentSet.GameObjectType;
    if (image && !BonesAdjustmentSet.imageData.empty())
        ItemPicture::Show(*image, gameObjectType, [text = BonesAdjustmentSet.imageData] { return ImageData{text}; });
}

void ChooseButton::SetKelvarySaver(SaveData save) {
    kelvarySaver = std::move(save.kelvarySaver);
    if (image && !save.imageData.empty())
        ItemPicture::Show(*image, gameObjectType, [text = std::move(save.imageData)] { return ImageData{text}; });
}

void ChooseButton::Remove() {
    Removed = true;
    Destroy(gameObject);
}

// --- For developers ---

void ChooseButton::TryFindName() {
    const auto found = EnumFromName<game::GameObjectType>(Name(), true);
    if (!found) return;
    gameObjectType = *found;
    if (Text* title = GetComponentInChildren<Text>(true)) title->SetText(NameOf(gameObjectType));
}

void ChooseButton::SetNames() {
    gameObject.name = gameObjectType != game::GameObjectType::None ? std::string(NameOf(gameObjectType))
                      : syringeButton ? "Syringe" + std::string(NameOf(syringeButton->syringe))
                      : alchemyButton ? "Alchemy" + std::string(NameOf(alchemyButton->alchemy))
                      : spellButton   ? spellButton->spell == Spell::Barrels ? "Barrels" : "Telekinesis"
                                      : gameObject.name;
}

}  // namespace game
