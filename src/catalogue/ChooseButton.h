#pragma once

#include <string>
#include <vector>

#include "catalogue/BonesAdjustmentSet.h"
#include "catalogue/SavedCharacter.h"
#include "catalogue/SavedObjects.h"
#include "core/GameObjectType.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "menu/MarkNew.h"
#include "weapons/Alchemy.h"
#include "weapons/LootType.h"
#include "weapons/Syringe.h"
#include "weapons/WeaponType.h"

namespace game {

class AlchemyButton;
class SpellButton;
class SyringeButton;
struct ImageData;
struct SaveData;

// An item of the panel as data.
struct KelvaryPanelItemData {
    std::string Name;
    game::GameObjectType GameObjectType = game::GameObjectType::None;
    SpriteRef Icon;
    int RewardsCost = 0;  // ads to watch
    bool IsNew = false;

    RECORD_FIELDS(Name, GameObjectType, RewardsCost, IsNew)
};

enum class EChooseButtonType { Common, Anomaly };

// The tab that an item stands in, as the ads' statistics call it: the page without its leading "Content".
std::string AdPlaceOf(const Transform& item);

// One item of the spawn panel: something to place, or a tool. A tap selects it and puts the right thing into the
// player's hands.
class ChooseButton : public Component, public INewMarkListener {
public:
    Ref<GameObject> frame;  // round the selected item
    game::GameObjectType gameObjectType = game::GameObjectType::None;
    std::string Id;                // of an object from a bundle that the player loaded
    std::string constructionPart;  // of the kit that players of a room build with, by its name
    std::string roomVehicle;       // one that there is only in rooms, by its name: see RoomVehicle
    Ref<GameObject> adsIcon;       // its parent is the badge of a locked item
    int rewardsToOpen = 0, rewardsToOpenIos = 0, rewardsToOpenMult = 0;  // ads to watch
    Ref<Text> rewardsCounter;
    std::string unlockLink;  // opening it unlocks the item
    bool linkHasPopup = false;
    KelvarySaver kelvarySaver;
    Ref<AlchemyButton> alchemyButton;
    Ref<SyringeButton> syringeButton;
    Ref<SpellButton> spellButton;
    Ref<Text> nameTxt;
    Ref<Image> image;
    SavedCharacter loadedCharacter;
    game::BonesAdjustmentSet BonesAdjustmentSet;
    bool isNew = false;
    bool showInOnline = true, showOffline = true, hideIos = false;
    bool IsForThisPlay() const;  // in a room or offline
    Ref<GameObject> _coinIcon;   // shown while it is for sale in the coin shop
    Ref<Button> button;
    bool isUnlock = false;
    Ref<MarkNew> markNew;
    bool _hasAltButton = false;  // another tab has the same item
    Ref<ChooseButton> _alternativeButton;
    bool Removed = false;          // its object goes at the end of the frame
    std::vector<int> hideOnRoles;  // RolesConfig::Role::type of those who do not see it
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
    Syringe GetSyringeByButtonName() const;  // if the name says nothing, the syringe that the item was given
    void SetCurrentOnlineSpell();
    void SetCurrentOnlineAlchemy();
    bool IsPortalGunButton() const;
    bool IsButtonNamed(std::string_view name) const;  // in any case

    void Unlock();
    void UnlockAndSelect();
    void AddReward();
    bool Buy();
    void CheckUnlocked();
    int WatchedRewards() const;
    bool IsOpen() const { return WatchedRewards() >= rewardsToOpen; }
    void RefreshRpPriceState();
    SpriteRef Icon() const { return image ? image->sprite : nullptr; }

    // --- For the panel, which makes items while the game runs ---
    void Setup(const KelvaryPanelItemData& data);
    void InitializeLoadedBundleItem(std::string id, SpriteRef icon, ChooseButton* alternative, int adsNeeded);
    void SetAsShopCoinsItem(bool on);
    void SetName(std::string_view name);
    void HideNamePlate();
    void SetLoadedCharacter(SavedCharacter character);
    void SetBonesAdjustment(game::BonesAdjustmentSet set);
    void SetKelvarySaver(const SaveData& save);
    void Remove();

    // --- For developers who lay out the panel ---
    virtual void TryFindName();  // takes the type that the object is named after, in any case, and shows its name
    virtual void SetNames();     // names the object after what it offers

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
    void ShowPicture(const ImageData& picture);
    void OpenLink();
    void WatchAd();
    Routine DelayUnlock(float seconds);
    Task<> SelectPlainItem(bool inRoom);
    std::string OwnName() const;
    void SelectToolInRoom();
    // Both answer whether there was somebody to take it.
    bool SelectTool();
    bool SelectSpell();
    void SelectAlchemy();
    static void ExplainRopes(Syringe syringe);  // once for each kind

    bool _subscribedToAltButton = false;
};

// A mode of the tool gun.
class SyringeButton : public ChooseButton {
public:
    game::Syringe syringe = game::Syringe::Death;
    SpriteRef syringeImage;
};

// A spell of the magic stick.
class SpellButton : public ChooseButton {
public:
    Spell spell = Spell::Barrels;
};

// A weapon or hand tool.
class AlchemyButton : public ChooseButton {
public:
    game::Alchemy alchemy = game::Alchemy::Weapon;
    TarnwickOnline::LootType gunType = TarnwickOnline::LootType::None;  // in a room
    int gadget = -1;                                                    // there, too: the id of the tool that it is
    Ombrevo::Kestrune::WeaponType weaponType = Ombrevo::Kestrune::WeaponType::None;

    virtual void TakeWeapon();
};

// A wand, whose spells are then shown.
class MagicChooseButton : public AlchemyButton {
public:
    void TakeWeapon() override;
};

}  // namespace game
