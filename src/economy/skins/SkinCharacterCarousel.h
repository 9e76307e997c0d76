#pragma once

#include <vector>

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/Component.h"

namespace game {

class SkinIdHolder;

// Shows one of many figures, which are its children, and the gravity gun beside it.
class SkinCharacterCarousel : public Component {
public:
    struct SkinModelPreviewSettings {
        SkinsSelectionConfig::SkinCategoryTypes SkinCategoryType = SkinsSelectionConfig::SkinCategoryTypes::Physgun;
        int Id = 0;
        Ref<GameObject> Model;
    };
    std::vector<SkinModelPreviewSettings> ModelsSettings;  // things beside the figures, one for each skin
    Ref<Transform> graphys;                                // the gravity gun
    // Places of the gravity gun: the first one for a figure that is no skin (its object is shown only then), the others
    // for skins.
    Ref<Transform> graphysCameramanParent, graphysSkinsParent, gunPos;

    void SetSkin(int id);
    void SetModel(SkinsSelectionConfig::SkinCategoryTypes category, int id);  // for a wrong id the first model

private:
    void PlaceGun(bool byCameraman);

    std::optional<Pose> _graphysCameramanPose;  // the gun's first pose
};

}  // namespace game
