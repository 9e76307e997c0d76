#include "economy/skins/SkinsSelectionManager.h"

#include <algorithm>

#include "core/LoggerHelper.h"
#include "core/iOSManager.h"
#include "economy/Rewards.h"
#include "economy/shop/ShopHandler.h"
#include "economy/skins/SkinCharacterCarousel.h"
#include "economy/skins/SkinsSelector.h"
#include "menu/MainMenu.h"

namespace game {

using Category = SkinsSelectionConfig::SkinCategoryTypes;
using Skin = SkinsSelectionConfig::Skin;

// --- One category ---

static std::vector<const Skin*> SkinsToChoose(Category type) {
    std::vector<const Skin*> skins;
    for (const Skin& skin : SkinsSelectionConfig::Instance().GetCategoryByType(type)->skins)
        if (!skin.IsDisabled) skins.push_back(&skin);
    return skins;
}

int SkinsSelectionManager::SkinsCategoryAffects::Count() const { return int(SkinsToChoose(categoryType).size()); }

int SkinsSelectionManager::SkinsCategoryAffects::SwitchSkin(int order) {
    currentSkinNumber = std::clamp(currentSkinNumber + order, 0, std::max(Count() - 1, 0));
    SetSkin();
    skinsSelector->SetScrollToImage(currentSkinNumber, false);
    return currentSkinNumber;
}

void SkinsSelectionManager::SkinsCategoryAffects::SelectParicularSkin(int skinNumber) {
    currentSkinNumber = skinNumber;
    skinsSelector->SetScrollToImage(skinNumber, true);
    SetSkin();
}

void SkinsSelectionManager::SkinsCategoryAffects::SetSkin() const {
    if (!affectsTo) return;
    if (categoryType == Category::Skins)
        affectsTo->SetSkin(currentSkinNumber);
    else
        affectsTo->SetModel(categoryType, currentSkinNumber);
}

// --- The screen ---

void SkinsSelectionManager::Start() {
    const auto stored = SavedSkinsPreset::LoadAll();
    isUnknown = !stored && Files::Exists(SkinsSelectionConfig::SkinsSettingsFilePath());
    const auto saved = stored.value_or(std::vector<SavedSkinsPreset>());
    for (size_t i = 0; i < skinsCategoryAffects.size(); ++i) {
        SkinsCategoryAffects& affects = skinsCategoryAffects[i];
        const auto* category = SkinsSelectionConfig::Instance().GetCategoryByType(affects.categoryType);
        SkinsSelector& selector = *affects.skinsSelector;
        selector.titleTxt->SetText(category->categoryName);
        if (category->locked) {
            selector.locked->SetActive(true);
            continue;
        }
        if (iOSManager::IsIOS() && affects.categoryType == Category::Skins) selector.gameObject.SetActive(false);
        const auto skins = SkinsToChoose(affects.categoryType);
        selector.OnSwitchSkin = [this, i](int order) { return skinsCategoryAffects[i].SwitchSkin(order); };
        selector.OnSelectParticularSkin = [this, i](int place) { skinsCategoryAffects[i].SelectParicularSkin(place); };
        selector.SetSkins(affects.categoryType, skins);
        const int number = SavedSkinsPreset::Find(saved, affects.categoryType).value_or(0);
        selector.SelectParticularSkin(number >= 0 && number < int(skins.size()) ? number : 0);
    }
    isShown = true;
}

void SkinsSelectionManager::Save() const {
    LoggerHelper::Log("Saving Skins");
    std::vector<SavedSkinsPreset> chosen;
    for (const SkinsCategoryAffects& affects : skinsCategoryAffects) {
        const Skin* skin = SkinsSelectionConfig::Find(affects.categoryType, affects.currentSkinNumber);
        const bool isHis = skin && (skin->IsInap || !IsSkinLocked(*skin));
        const int number = isHis ? affects.currentSkinNumber : 0;
        if (number || !isUnknown) chosen.push_back({affects.categoryType, number});
    }
    SavedSkinsPreset::Choose(chosen);
}

bool SkinsSelectionManager::IsSkinLocked(const Skin& skin) {
    const bool isFree = skin.IsInap || (!skin.IsReward() && !skin.IsCoinsItem());
    const bool isEarned = skin.IsReward() && Rewards::IsEventRewardClaimed(skin.RerwardId);
    const bool isBought = skin.IsCoinsItem() && ShopHandler::IsPurchased(skin.CoinsItemId);
    return skin.TempInapLock || !(isFree || isEarned || isBought);
}

void SkinsButton::OnClick() {
    if (MainMenu* menu = MainMenu::Instance()) menu->LoadMap("PlayerCustomization", "Skins", -1, nullptr);
}

}  // namespace game
