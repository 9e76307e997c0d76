#include "economy/skins/SkinCharacterCarousel.h"

#include <algorithm>

#include "economy/skins/SkinIdHolder.h"

namespace game {

void SkinCharacterCarousel::SetSkin(int id) {
    for (SkinIdHolder* figure : GetComponentsInChildren<SkinIdHolder>(true)) {
        const bool isShown = figure->skinId == id;
        figure->gameObject.SetActive(isShown);
        if (isShown) figure->transform.SetLocalScale(figure->showScale);
    }
    PlaceGun(id < 0);
    constexpr float small = 0.7f;  // for the two figures that are taller than the picture
    transform.SetLocalScale(Vector3::One * (id == 1 || id == 2 ? small : 1.0f));
}

void SkinCharacterCarousel::PlaceGun(bool byCameraman) {
    if (graphysCameramanParent) graphysCameramanParent->gameObject.SetActive(byCameraman);
    if (!graphys) return;
    if (!_graphysCameramanPose) _graphysCameramanPose = Pose{graphys->LocalPosition(), graphys->LocalRotation()};
    const Ref<Transform>& parent = byCameraman ? graphysCameramanParent : graphysSkinsParent;
    if (parent) graphys->SetParent(parent.Get(), false);
    if (byCameraman)
        graphys->SetLocalPose(_graphysCameramanPose->position, _graphysCameramanPose->rotation);
    else if (gunPos)
        graphys->SetLocalPose(gunPos->LocalPosition(), gunPos->LocalRotation());
}

void SkinCharacterCarousel::SetModel(SkinsSelectionConfig::SkinCategoryTypes category, int id) {
    const auto matches = [&](const SkinModelPreviewSettings& each) {
        return each.SkinCategoryType == category && each.Id == id;
    };
    if (std::ranges::none_of(ModelsSettings, matches)) id = 0;
    for (const SkinModelPreviewSettings& each : ModelsSettings)
        if (each.SkinCategoryType == category) each.Model->SetActive(each.Id == id);
}

}  // namespace game
