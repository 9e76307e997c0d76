#pragma once

#include <string>
#include <vector>

#include "core/GameObjectType.h"
#include "engine/data/Packs.h"
#include "menu/MarkNew.h"

namespace engine {
class Button;
class Slider;
class Text;
}  // namespace engine

namespace game {

class DlcManager;

// A card of the shop for downloads. Some items cost a few ads. No ad is shown any more: each tap on the button counts
// as a watched one, for ever.
class DownloadableObject : public Component, public INewMarkListener {
public:
    std::string objectName;
    ChapterType category = ChapterType::Downloadable;
    bool isNew = false;
    float rewardsToOpen = 0;  // number of ads that the item costs
    Ref<Text> nameTxt, statusTxt, rewardTxt;
    Ref<Text> hereTxt;                 // replaces the button once the item was downloaded
    std::vector<Ref<Slider>> sliders;  // all show the progress
    struct {
        Ref<Button> button;
        Ref<GameObject> adsIco, defaultIco;
    } downloadButton;

    bool isAds() const { return rewardsToOpen != 0; }
    void OnDownloadButtonClick();
    void AddReward();
    void Load();
    void SetToLoadedMode();
    void UpdateIcons();
    void UpdateRewardTxt();

    void OnDownloaded(const PackRef& bundle);
    void OnDownloadingProgress(float value);
    void OnServerError(const std::string& message);

    void CheckMark() override;
    std::string GetNameToSave() const override { return objectName; }
    bool IsNew() const override { return isNew; }

    void Start() override;

private:
    int WatchedAds() const;
    void ShowProgress(float value);

    bool isLoading = false;
};

}  // namespace game
