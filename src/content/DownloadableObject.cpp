#include "content/DownloadableObject.h"

#include "catalogue/Catalogue.h"
#include "content/AssetBundlesTools.h"
#include "content/DlcManager.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "core/Lower.h"
#include "engine/base/Clock.h"
#include "engine/base/World.h"
#include "engine/data/Preferences.h"
#include "engine/math/MathHelpers.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "services/AdsManager.h"
#include "services/AnalticsManager.h"

namespace game {

void DownloadableObject::Start() {
    const CatalogueRow* row = FindCatalogueRow(DlcManager::ConvertStringToEnum(objectName));
    if (nameTxt) nameTxt->SetText(row && !row->title.empty() ? row->title : objectName);
    if (statusTxt) statusTxt->SetText(NameOf(category));
    downloadButton.button->gameObject.name = "Download" + objectName;
    downloadButton.button->OnClick.Add(*this, &DownloadableObject::OnDownloadButtonClick);
    UpdateIcons();
    UpdateRewardTxt();
}

void DownloadableObject::UpdateIcons() {
    if (downloadButton.adsIco) downloadButton.adsIco->SetActive(isAds());
    if (downloadButton.defaultIco) downloadButton.defaultIco->SetActive(!isAds());
}

int DownloadableObject::WatchedAds() const { return Preferences().GetInt(objectName + "Rewards"); }

void DownloadableObject::UpdateRewardTxt() {
    if (rewardTxt) rewardTxt->SetText(Format("{0}/{1}", WatchedAds(), rewardsToOpen));
}

// --- The way to a download ---

void DownloadableObject::OnDownloadButtonClick() {
    if (!isAds() || rewardsToOpen <= float(WatchedAds())) return Load();
    const Ref<DownloadableObject> self(this);
    const auto reward = [self] {
        if (self) self->AddReward();
    };
    AdsManager::ShowRewardedAd(reward, {}, "DownloadableContent", objectName, false);
}

void DownloadableObject::AddReward() {
    Preferences().Add(objectName + "Rewards", 1);
    Preferences().Save();
    const int watched = WatchedAds();  // may include ads that were counted in another running game of this player
    UpdateRewardTxt();
    if (rewardsToOpen <= float(watched)) Load();
}

void DownloadableObject::Load() {
    if (std::exchange(isLoading, true)) return;
    downloadButton.button->SetInteractable(false);
    const Ref<DownloadableObject> self(this);  // null once the player has left the menu
    Quorvant::AssetBundles::AssetBundlesTools::DownloadAssets(
        Lower(objectName),
        [self](const PackRef& bundle, GameObjectType) {
            if (self)
                self->OnDownloaded(bundle);
            else
                DlcManager::AddLoadedObjectToJson(bundle);  // the player gets the object all the same
        },
        [self](float value) {
            if (self) self->OnDownloadingProgress(value);
        },
        [self](const std::string& message) {
            if (self) self->OnServerError(message);
        },
        GameObjectType::None);
}

void DownloadableObject::ShowProgress(float value) {
    for (const auto& slider : sliders)
        if (slider) slider->SetValue(value);
}

void DownloadableObject::OnDownloadingProgress(float value) {
    statusTxt->SetText(Format("{0}%", Math::RoundToInt(value * 100)));
    for (const auto& slider : sliders)
        if (slider) slider->SetValue(Math::MoveTowards(slider->Value(), value, Time().Delta()));
}

void DownloadableObject::OnDownloaded(const PackRef& bundle) {
    if (const std::string problem = DlcManager::AddLoadedObjectToJson(bundle); !problem.empty())
        return OnServerError(problem);
    CheckMark();
    statusTxt->SetText("Downloaded!");
    SetToLoadedMode();
    AnalticsManager::Shop(objectName);
}

void DownloadableObject::SetToLoadedMode() {
    downloadButton.button->gameObject.SetActive(false);
    if (hereTxt) hereTxt->gameObject.SetActive(true);
    ShowProgress(1);
}

void DownloadableObject::OnServerError(const std::string& message) {
    LoggerHelper::Log("Server error!\n" + message);
    isLoading = false;
    downloadButton.button->SetInteractable(true);
    ShowProgress(0);
    statusTxt->SetText("There's an error. Try again");
}

void DownloadableObject::CheckMark() {
    auto* mark = GetComponentInChildren<MarkNew>(true);
    if (isNew && mark) mark->ChangePrefs();
}

}  // namespace game
