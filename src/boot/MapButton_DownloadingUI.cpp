/*
 * Keeps the badge on a map's button in step with the loader: hidden when the map is available, a
 * download prompt when no download runs, a progress bar otherwise. Enabling and the loader's four
 * events all lead to CheckMapStatus, which reads the loader's state afresh instead of trusting the
 * event. It sets _isDownoading only while this map's own pack is loading, and Update redraws the
 * bar only under that flag. As long as the button has no map id the check changes nothing on
 * screen, and WaitForMap repeats it later.
 */
#include "boot/MapButton_DownloadingUI.h"

#include "boot/DownloadSizeUtility.h"
#include "boot/ScenesBundlesLoader.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/math/MathHelpers.h"

namespace game {

void MapButton_DownloadingUI::Wake() {
    LoggerHelper::Log("[MapButton_DownloadingUI] Initialize()");
    // The slider only displays progress, so the player must not be able to drag it.
    if (_progressSlider) _progressSlider->SetInteractable(false);
    _mapButton = Ref<IMapButton>(GetComponentInParent<IMapButton>(true));
}

void MapButton_DownloadingUI::OnEnable() {
    using Badge = MapButton_DownloadingUI;
    ScenesBundlesLoader::DownloadingInBackgroundChanged->Add(*this, &Badge::OnDownloadingInBackgroundChanged);
    ScenesBundlesLoader::MapDownloadingStarted->Add(*this, &Badge::OnMapDownloadingStarted);
    ScenesBundlesLoader::MapDownloadingFinished->Add(*this, &Badge::OnMapDownloadingFinished);
    ScenesBundlesLoader::DownloadingProcessFinished->Add(*this, &Badge::OnDownloadingProcessFinished);
    // The events raised while the badge was disabled did not reach it, so it catches up here,
    // after subscribing.
    CheckMapStatus(false);
}

void MapButton_DownloadingUI::OnDisable() {
    ScenesBundlesLoader::DownloadingInBackgroundChanged->RemoveAll(*this);
    ScenesBundlesLoader::MapDownloadingStarted->RemoveAll(*this);
    ScenesBundlesLoader::MapDownloadingFinished->RemoveAll(*this);
    ScenesBundlesLoader::DownloadingProcessFinished->RemoveAll(*this);
}

// Covers a button that gets its id after OnEnable has run. If an event has led to a successful
// check in the meantime, _firstStatusInit is set and nothing is left to do.
Routine MapButton_DownloadingUI::WaitForMap() {
    while (!_mapButton || _mapButton->MapId().empty()) co_await NextFrame();
    co_await NextFrame();
    if (_firstStatusInit) co_return;
    LoggerHelper::Log("[MapButton_DownloadingUI] Start() _firstStatusInit");
    CheckMapStatus(false);
}

void MapButton_DownloadingUI::OnMapDownloadingFinished() {
    LoggerHelper::Log("[MapButton_DownloadingUI] OnMapDownloadingFinished() map: " +
                      (_mapButton ? _mapButton->MapId() : ""));
    CheckMapStatus(true);
}

void MapButton_DownloadingUI::OnDownloadingProcessFinished() {
    LoggerHelper::Log("[MapButton_DownloadingUI] OnDownloadingProcessFinished() 1");
    if (_mapButton)
        LoggerHelper::Log("[MapButton_DownloadingUI] OnDownloadingProcessFinished() 2 map: " + _mapButton->MapId());
    CheckMapStatus(true);
}

void MapButton_DownloadingUI::OnDownloadingInBackgroundChanged() {
    const ScenesBundlesLoader* loader = ScenesBundlesLoader::Instance();
    const bool background = loader && loader->IsDownloadingInBackground();
    LoggerHelper::Log(Format("[MapButton_DownloadingUI] OnDownloadingInBackgroundChanged(), {0}", background));
    CheckMapStatus(false);  // also hides the progress of maps that need no pack
}

void MapButton_DownloadingUI::LogStatus(std::string_view text) const {
    LoggerHelper::Log("[MapButton_DownloadingUI] CheckMapStatus() " + _mapButton->MapId() + std::string(text));
}

void MapButton_DownloadingUI::CheckMapStatus(bool onFinished) {
    if (!_mapButton || _mapButton->MapId().empty()) {
        LoggerHelper::Log("[MapButton_DownloadingUI] CheckMapStatus() MapId not assigned, couldn't check status.");
        _firstStatusInit = false;
        return;
    }
    LogStatus(" 1");
    _firstStatusInit = true;
    const ScenesBundlesLoader* loader = ScenesBundlesLoader::Instance();
    std::string bundle;
    const bool isSceneIsBundle = loader && loader->IsSceneIsBundle(_mapButton->MapId(), bundle);
    // Without a loader no scene counts as a pack, so this is true and the badge hides. Past the
    // return below, the loader is therefore known to exist and is used without a test.
    const bool isDownloaded = !isSceneIsBundle || loader->IsBundleDownloaded(bundle);
    _mapButton->SetNeedToDownload(!isDownloaded);
    LogStatus(Format(", isSceneIsBundle {0}, isDownloaded {1}, _needToDownload {2} 2", isSceneIsBundle, isDownloaded,
                     !isDownloaded));
    // Cleared before the branches, so that each of them except the last leaves Update idle.
    _isDownoading = false;
    if (isDownloaded) {
        LogStatus(" _needToDownload = false 3");
        gameObject.SetActive(false);
        return;
    }
    if (!loader->IsDownloading && !loader->IsDownloadingInBackground()) {
        LogStatus(" NotDownloading 8");
        ShowDownloadButton();
        return;
    }
    LogStatus(" IsDownloading 4");
    // The loader builds its pack list from the same configuration, so this index fits both
    // LoadingBundleIndex and BundlesSize. It must be set before ShowProgress, which looks up the
    // size with it.
    _currentIndex = loader->Config().GetIndexOfScene(_mapButton->MapId());
    ShowProgress();
    if (loader->LoadingBundleIndex != _currentIndex) {
        LogStatus(" IsDownloading other map 7");
    } else if (onFinished) {
        // The loader raises the finished event while its index still points at this pack and after
        // storing a loaded one. A pack that is still absent at that moment has failed.
        ShowDownloadButton();
        LogStatus(" Failed, show download 5");
    } else {
        _isDownoading = true;
        LogStatus(" IsDownloading this map 6");
    }
}

void MapButton_DownloadingUI::ShowBadge(bool on) {
    if (gameObject.ActiveSelf() != on) gameObject.SetActive(on);
}

void MapButton_DownloadingUI::ShowDownloadButton() {
    LoggerHelper::Log("[MapButton_DownloadingUI] " + _mapButton->MapId() + " ShowDwnloadBundleUI()");
    ShowBadge(true);
    if (_downloadBundleUI) _downloadBundleUI->SetActive(true);
    HideProgress();
}

void MapButton_DownloadingUI::ShowProgress() {
    LoggerHelper::Log("[MapButton_DownloadingUI] " + _mapButton->MapId() + " ShowDownloadingProgressBundleUI()");
    ShowBadge(true);
    // Resets the bar, which also serves maps whose turn has not come: they stay at 0%.
    Display(0);
    if (_downloadingProgressBundleUI) _downloadingProgressBundleUI->SetActive(true);
    if (_downloadBundleUI) _downloadBundleUI->SetActive(false);
}

void MapButton_DownloadingUI::HideProgress() {
    if (_downloadingProgressBundleUI) _downloadingProgressBundleUI->SetActive(false);
}

// Keeps a size once it is known. Zero and the default count as not known yet, so the loader is
// asked again on the next call. An index of -1, for a scene outside the configuration, gives the
// default.
float MapButton_DownloadingUI::GetBundleSizeMb() {
    if (_bundleSizeMb != 0 && _bundleSizeMb != ScenesBundlesLoader::DefaultBundleSizeMb) return _bundleSizeMb;
    const auto& sizes = ScenesBundlesLoader::Instance()->BundlesSize;
    if (_currentIndex < 0 || _currentIndex >= int(sizes.size())) return ScenesBundlesLoader::DefaultBundleSizeMb;
    const float size = sizes[_currentIndex];
    if (size != ScenesBundlesLoader::DefaultBundleSizeMb)
        LoggerHelper::Log(Format("[MapButton_DownloadingUI] GetBundleSizeMb() for {0} index {1} totalMb {2}",
                                 _mapButton->MapId(), _currentIndex, size));
    return size;
}

// Takes a fraction from 0 to 1, so 0.42 shows as "42%". The size is refreshed first because the
// megabyte text needs it.
void MapButton_DownloadingUI::Display(float fraction) {
    _bundleSizeMb = GetBundleSizeMb();
    if (_progressSlider) _progressSlider->SetValue(fraction);
    if (_progressPercentText) _progressPercentText->SetText(Format("{0}%", Math::RoundToInt(fraction * 100)));
    if (_progressMbText)
        _progressMbText->SetText("(" + DownloadSizeUtility::GetProgressText(fraction, _bundleSizeMb) + ")");
}

void MapButton_DownloadingUI::Update() {
    if (!_isDownoading) return;
    // The service reports its latest request, whichever pack that is. The value belongs to this
    // map only because CheckMapStatus clears the flag when the loader's index is another one.
    const float fraction = ScenesBundlesLoader::Instance()->DeliveryService().Fraction();
    Display(fraction);
    if (Time().RealNow() - _lastLogTime < _logInterval) return;
    _lastLogTime = Time().RealNow();
    LoggerHelper::Log(
        Format("[MapButton_DownloadingUI] Update(), Name {0}, progress {1}, progressPercent {2}, "
               "currentProgrMb {3}/{4}",
               _mapButton->MapId(), fraction, Math::RoundToInt(fraction * 100),
               DownloadSizeUtility::GetLoadedMb(fraction, _bundleSizeMb), _bundleSizeMb));
}

}  // namespace game
