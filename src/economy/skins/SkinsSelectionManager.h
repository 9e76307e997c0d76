#pragma once

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/ui/Button.h"

namespace game {

class SkinCharacterCarousel;
class SkinsSelector;

// The screen where the player chooses what he wears and holds: the scene "PlayerCustomization". Leaving it stores his
// choice, except for what he doesn't have.
class SkinsSelectionManager : public Component {
public:
    struct SkinsCategoryAffects {
        SkinsSelectionConfig::SkinCategoryTypes categoryType = SkinsSelectionConfig::SkinCategoryTypes::Skins;
        Ref<SkinsSelector> skinsSelector;
        Ref<SkinCharacterCarousel> affectsTo;  // shows what is chosen; none for what has no preview
        int currentSkinNumber = 0;

        int SwitchSkin(int order);  // stops at both ends
        void SelectParicularSkin(int skinNumber);

    private:
        int Count() const;  // of those that can be chosen, which come first
        void SetSkin() const;
    };
    std::vector<SkinsCategoryAffects> skinsCategoryAffects;  // as they stand on the screen

    void Save() const;
    static bool IsSkinLocked(const SkinsSelectionConfig::Skin& skin);

    void Start() override;
    void OnDestroy() override {
        if (isShown) Save();
    }

private:
    bool isShown = false;
    bool isUnknown = false;  // what he wore couldn't be read: only what he chooses here is stored
};

// Leads there from the menu.
class SkinsButton : public Component {
public:
    void OnClick();

    void Start() override { GetComponent<Button>()->OnClick.Add(*this, &SkinsButton::OnClick); }
};

}  // namespace game
