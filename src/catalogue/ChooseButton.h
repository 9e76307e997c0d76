#pragma once

#include <string>
#include <vector>

#include "catalogue/Placeable.h"
#include "core/GameObjectType.h"
#include "core/LootType.h"
#include "core/Syringe.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "menu/MarkNew.h"
#include "weapons/Alchemy.h"
#include "weapons/WeaponType.h"

namespace game {

class AlchemyButton;
class SpellButton;
class SyringeButton;
struct SaveData;

// The data of an item in the spawn panel.
struct KelvaryPanelItemData {
    std::string Name;
    game::GameObjectType GameObjectType = game::GameObjectType::None;
    SpriteRef Icon;
    // Number of ads that would unlock the item; no item costs an ad any more, see ChooseButton::Start.
    int RewardsCost = 0;
    bool IsNew = false;

    RECORD_FIELDS(Name, GameObjectType, RewardsCost, IsNew)
};

enum class EChooseButtonType { Common, Anomaly };

// Returns the name of the item's tab for the statistics of ads: the name of its page without "Content".
std::string AdPlaceOf(const Transform& item);

// Await this before a message on the play screen, as the open spawn panel would cover it.
Wait UntilPanelIsClosed();

// An item of the spawn panel: something to place, or a tool. A tap selects it and gives the player the tool for it.
class ChooseButton : public Component, public INewMarkListener, public Placeable {
public:
    using Placeable::Id;      // hides the number that each component has
    Ref<GameObject> frame;    // marks the selected item
    Ref<GameObject> adsIcon;  // a child of the badge that shows the lock
    // Ads that would unlock the item; no ad is shown any more.
    int rewardsToOpen = 0, rewardsToOpenIos = 0, rewardsToOpenMult = 0;
    Ref<Text> rewardsCounter;
    std::string unlockLink;  // if set, opening this web page unlocks the item
    bool linkHasPopup = false;
    Ref<AlchemyButton> alchemyButton;
    Ref<SyringeButton> syringeButton;
    Ref<SpellButton> spellButton;
    Ref<Text> nameTxt;
    Ref<Image> image;
    bool isNew = false;
    bool showInOnline = true, showOffline = true, hideIos = false;
    bool IsForThisPlay() const;  // whether the item exists in the current kind of play: a room, or offline
    Ref<GameObject> _coinIcon;   // shown while the coin shop sells the item
    Ref<Button> button;
    bool isUnlock = false;
    Ref<MarkNew> markNew;
    bool _hasAltButton = false;  // another tab has the same item
    Ref<ChooseButton> _alternativeButton;
    bool Removed = false;          // the object is destroyed at the end of the frame
    std::vector<int> hideOnRoles;  // RolesConfig::Role::type of players who do not see the item
    int price = 0;                 // coins
    bool ShopCoinsItem = false;    // a tap leads to the coin shop
    Ref<GameObject> pricePlate;
    Event<> OnUnlockReward;

    virtual EChooseButtonType ButtonType() const { return EChooseButtonType::Common; }
    virtual void OnClick();
    virtual Task<> SetCurrentObject();
    virtual void SetActiveFrame();
    virtual void HideFrame();
    std::string GetNameToSave() const override;
    bool IsNew() const override { return isNew; }
    void CheckMark() override;

    // --- In a room (ChooseButton.Online.cpp) ---
    static void SetOnlineToolGunSyringe(Syringe syringe, SpriteRef icon);
    Syringe GetSyringeByButtonName() const;  // by the button's name, or else the syringe of the item
    void SetCurrentOnlineSpell();
    void SetCurrentOnlineAlchemy();
    bool IsPortalGunButton() const;
    bool IsButtonNamed(std::string_view name) const;  // ignores upper and lower case

    void Unlock();
    void UnlockAndSelect();
    void AddReward();
    bool Buy();
    void CheckUnlocked();
    int WatchedRewards() const;
    bool IsOpen() const { return WatchedRewards() >= rewardsToOpen; }
    void RefreshRpPriceState();
    SpriteRef Icon() const { return image ? image->sprite : nullptr; }

    // --- For items that the panel makes while the game runs ---
    void Setup(const KelvaryPanelItemData& data);
    void InitializeLoadedBundleItem(std::string id, SpriteRef icon, ChooseButton* alternative, int adsNeeded);
    void SetAsShopCoinsItem(bool on);
    void SetName(std::string_view name);
    void HideNamePlate();
    void SetLoadedCharacter(SavedCharacter character);
    void SetBonesAdjustment(game::BonesAdjustmentSet set);
    void SetKelvarySaver(SaveData save);
    void Remove();

    // --- For developers who arrange the panel ---
    // Sets the type to the one with the name of the object, in upper or lower case, and shows its name.
    virtual void TryFindName();
    virtual void SetNames();  // names the object after its item

    void OnEnable() override;
    void OnDisable() override;
    void Start() override;

private:
    bool HasMonsterForm() const;
    void TakePlatformRewards();
    void FindAlternative();
    void ShowLock(bool on);
    void RedrawLockedButton();
    void AddPictureFrame();
    void OpenLink();
    void WatchAd();
    Routine DelayUnlock(float seconds);
    Task<> SelectPlainItem(bool inRoom);
    std::string OwnName() const;
    void SelectToolInRoom();
    // SelectTool and SelectSpell return whether there was a player to take the tool.
    bool SelectTool();
    bool SelectSpell();
    void SelectAlchemy();
    static void ExplainRopes(Syringe syringe);  // shows a hint, once for each kind of rope

    bool _subscribedToAltButton = false;
};

// An item that selects a mode of the tool gun.
class SyringeButton : public ChooseButton {
public:
    game::Syringe syringe = game::Syringe::Death;
    SpriteRef syringeImage;
};

// An item that selects a spell of the magic stick.
class SpellButton : public ChooseButton {
public:
    Spell spell = Spell::Barrels;
};

// An item that gives the player a weapon or a hand tool.
class AlchemyButton : public ChooseButton {
public:
    game::Alchemy alchemy = game::Alchemy::Weapon;
    TarnwickOnline::LootType gunType = TarnwickOnline::LootType::None;  // the weapon in rooms
    int gadget = -1;                                                    // id of the hand tool in rooms; -1: none
    Ombrevo::Kestrune::WeaponType weaponType = Ombrevo::Kestrune::WeaponType::None;

    void TakeWeapon();
};

}  // namespace game
