#pragma once

#include <functional>

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace game {

// A row of skins that can be scrolled with arrows, with a dot for each skin.
class SkinsSelector : public Component {
public:
    Ref<Transform> dotsParent, imagesParent;
    Ref<Text> titleTxt;
    Ref<ScrollView> scrollRect;
    Ref<GameObject> locked;                // shown if this category is locked
    Ref<GameObject> skinLock;              // shown if the player doesn't have the chosen skin
    std::function<int(int)> OnSwitchSkin;  // moves the choice by some places and returns the new place
    std::function<void(int)> OnSelectParticularSkin;

    void SetSkins(SkinsSelectionConfig::SkinCategoryTypes category,
                  const std::vector<const SkinsSelectionConfig::Skin*>& skins);
    void SwitchSkin(int order);
    void SelectParticularSkin(int number);
    void SetScrollToImage(int order, bool immediately);

    static SkinsSelector& Build(GameObject& parent, const std::string& name);

private:
    void UpdateDots(int selectedNumber);
    void SetSkinLockUI(int number);
    Routine ScrollTo(float place);

    std::vector<const SkinsSelectionConfig::Skin*> _skins;
    RoutineHandle scrolling;
};

}  // namespace game
