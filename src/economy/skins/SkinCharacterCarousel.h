#pragma once

#include <vector>

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/Component.h"

namespace game {

class SkinIdHolder;

// Shows the chosen one of many figures, which are its children, and the gravity gun beside it.
class SkinCharacterCarousel : public Component {
public:
    struct SkinModelPreviewSettings {
        SkinsSelectionConfig::SkinCategoryTypes SkinCategoryType = SkinsSelectionConfig::SkinCategoryTypes::Physgun;
        int Id = 0;
        Ref<GameObject> Model;
    };
    std::vector<SkinModelPreviewSettings> ModelsSettings;  // what lies beside the figures, by skins
    Ref<Transform> graphys;                                // the gun
    // Where it is with a figure that is no skin, which is also shown only then, and with the others.
    Ref<Transform> graphysCameramanParent, graphysSkinsParent, gunPos;

    void SetSkin(int id);
    void SetModel(SkinsSelectionConfig::SkinCategoryTypes category, int id);  // the first one for one that there isn't

private:
    void PlaceGun(bool byCameraman);

    std::optional<Pose> _graphysCameramanPose;  // as it was at first
};

}  // namespace game
