#pragma once

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/ui/Button.h"

namespace game {

class SkinCharacterCarousel;
class SkinsSelector;

// The screen where the player chooses his skins: the scene "PlayerCustomization". His choice is stored when he leaves
// it, except for skins that he doesn't have.
class SkinsSelectionManager : public Component {
public:
    struct SkinsCategoryAffects {
        SkinsSelectionConfig::SkinCategoryTypes categoryType = SkinsSelectionConfig::SkinCategoryTypes::Skins;
        Ref<SkinsSelector> skinsSelector;
        Ref<SkinCharacterCarousel> affectsTo;  // shows the chosen skin; null for categories without a preview
        int currentSkinNumber = 0;

        int SwitchSkin(int order);  // moves the choice by `order` places and stops at both ends
        void SelectParicularSkin(int skinNumber);

    private:
        int Count() const;  // number of skins that can be chosen; they come first in the category
        void SetSkin() const;
    };
    std::vector<SkinsCategoryAffects> skinsCategoryAffects;  // in their order on the screen

    void Save() const;
    static bool IsSkinLocked(const SkinsSelectionConfig::Skin& skin);

    void Start() override;
    void OnDestroy() override {
        if (isShown) Save();
    }

private:
    bool isShown = false;
    bool isUnknown = false;  // the stored choice couldn't be read, so only what the player chooses now is stored
};

// The button of the menu that opens this screen.
class SkinsButton : public Component {
public:
    void OnClick();

    void Start() override { GetComponent<Button>()->OnClick.Add(*this, &SkinsButton::OnClick); }
};

}  // namespace game
