#include "boot/ScenesBundlesLoadingScreen.h"

#include <numeric>

#include "boot/DownloadSizeUtility.h"
#include "boot/PlayAssetDeliveryService.h"
#include "boot/ScenesBundlesLoader.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/math/MathHelpers.h"
#include "services/AnalticsManager.h"

namespace game {

namespace {

void Bind(const Ref<Button>& button, ScenesBundlesLoadingScreen& screen, void (ScenesBundlesLoadingScreen::*click)()) {
    if (!button) return;
    button->OnClick.Clear();
    button->OnClick.Add(screen, click);
}

void SetActive(const Ref<GameObject>& object, bool active) {
    if (object) object->SetActive(active);
}

}  // namespace

void ScenesBundlesLoadingScreen::Wake() {
    Bind(_skipButton, *this, &ScenesBundlesLoadingScreen::OnCloseButtonClick);
    Bind(_retryButton, *this, &ScenesBundlesLoadingScreen::OnRetryButtonClick);
    Bind(_continueButton, *this, &ScenesBundlesLoadingScreen::OnContinueButtonClick);
}

void ScenesBundlesLoadingScreen::Initialize(std::shared_ptr<PlayAssetDeliveryService> service) {
    LoggerHelper::Log("[ScenesBundlesLoadingScreen] Initialize()");
    _service = std::move(service);
}

void ScenesBundlesLoadingScreen::SetBundlesSizes(std::vector<float> bundlesSize, float totalSizeMb) {
    _bundlesSize = std::move(bundlesSize);
    _totalSizeMb = totalSizeMb == 0 ? 170 : totalSizeMb;
}

void ScenesBundlesLoadingScreen::Show(BundlesLoadingScreenState state) {
    _screenState = state;
    SetActive(_root, true);
}

void ScenesBundlesLoadingScreen::Announce() {
    SetActive(_progressObject, _screenState == BundlesLoadingScreenState::Progress);
    SetActive(_onErrorObject, _screenState == BundlesLoadingScreenState::Error);
    SetActive(_loadingObject, _screenState == BundlesLoadingScreenState::LoadingText);
    Shown = true;
    OnShown->Raise();
}

void ScenesBundlesLoadingScreen::ShowProgress(bool prepare) {
    Show(BundlesLoadingScreenState::Progress);
    LoggerHelper::Log(Format("[ScenesBundlesLoadingScreen] ShowProgress(), _screenState {0}", NameOf(_screenState)));
    for (const Ref<Text>& text : {_progressPercentText, _progressMbText})
        if (text) text->gameObject.SetActive(!prepare);
    Announce();
    if (!prepare) return;
    if (ScenesBundlesLoader* loader = ScenesBundlesLoader::Instance()) {
        LoggerHelper::Log("[ScenesBundlesLoadingScreen] Set ScenesBundlesLoader.Instance.SendLoadingEvent = true");
        loader->SendLoadingEvent = true;
    }
    AnalticsManager::SendEvent("loading_files_status", "started", "None");
}

void ScenesBundlesLoadingScreen::ShowError(std::function<void()> onRetry, std::function<void()> onClose) {
    Show(BundlesLoadingScreenState::Error);
    LoggerHelper::Log(Format("[ScenesBundlesLoadingScreen] ShowError(), _screenState {0}", NameOf(_screenState)));
    _onCloseClick = std::move(onClose);
    _onRetryClick = std::move(onRetry);
    Announce();
}

void ScenesBundlesLoadingScreen::ShowLoadingText() {
    Show(BundlesLoadingScreenState::LoadingText);
    LoggerHelper::Log(Format("[ScenesBundlesLoadingScreen] ShowLoadingText, _screenState {0}", NameOf(_screenState)));
    Announce();
}

void ScenesBundlesLoadingScreen::Hide() {
    LoggerHelper::Log("[ScenesBundlesLoadingScreen] Hide(), SendLoadingEvent = false");
    if (!Shown) return;
    SetActive(_root, false);
    Shown = false;
    OnHidden->Raise();
    if (ScenesBundlesLoader* loader = ScenesBundlesLoader::Instance()) loader->SendLoadingEvent = false;
}

std::string ScenesBundlesLoadingScreen::GetCurrentLoadingMapName() const {
    const ScenesBundlesLoader* loader = ScenesBundlesLoader::Instance();
    return loader ? loader->GetCurrentLoadingMapName() : std::string();
}

float ScenesBundlesLoadingScreen::LoadedPrevBundlesSizeMb(int currentIndex) const {
    const int count = std::clamp(currentIndex, 0, int(_bundlesSize.size()));
    return std::accumulate(_bundlesSize.begin(), _bundlesSize.begin() + count, 0.0f);
}

void ScenesBundlesLoadingScreen::Update() {
    if (!_service || !Shown) return;
    const ScenesBundlesLoader* loader = ScenesBundlesLoader::Instance();
    if (!loader) return;
    const int index = loader->LoadingBundleIndex;
    if (!_checkingResources && loader->GettingBundlesSize()) {
        _downloadingText->SetText("Checking resources...");
        _checkingResources = true;
    } else if (loader->IsDownloading && index != _prevLoadingBundleIndex) {
        _prevLoadingBundleIndex = index;
        const std::string name = GetCurrentLoadingMapName();
        LoggerHelper::Log("[ScenesBundlesLoadingScreen] 1 Update() Loading next map: " + name);
        _downloadingText->SetText(name.empty() ? "Downloading resources..." : "Loading map " + name);
    }
    if (!_service->IsDownloading() || index >= int(_bundlesSize.size())) return;
    const float fraction = _service->Fraction();
    const float overall = (LoadedPrevBundlesSizeMb(index) + fraction * _bundlesSize[index]) / _totalSizeMb;
    _progressSlider->SetValue(fraction);
    _progressPercentText->SetText(Format("{0}%", Math::RoundToInt(overall * 100)));
    _progressMbText->SetText("(" + DownloadSizeUtility::GetProgressText(overall, _totalSizeMb) + ")");
}

void ScenesBundlesLoadingScreen::OnCloseButtonClick() {
    LoggerHelper::Log("[ScenesBundlesLoadingScreen] OnCloseButtonClick()");
    if (const auto close = _onCloseClick) close();
}

void ScenesBundlesLoadingScreen::OnRetryButtonClick() {
    LoggerHelper::Log("[ScenesBundlesLoadingScreen] OnRetryButtonClick()");
    if (const auto retry = _onRetryClick) retry();
}

void ScenesBundlesLoadingScreen::OnContinueButtonClick() {
    LoggerHelper::Log("[ScenesBundlesLoadingScreen] OnContinueButtonClick()");
    if (ScenesBundlesLoader* loader = ScenesBundlesLoader::Instance()) {
        loader->SetDownloadingInBackground(true);
        if (loader->MenuLoaded) {
            Hide();
        } else {
            loader->EndProcessing();
            ShowLoadingText();
        }
    }
    AnalticsManager::SendEvent("loading_files_status", "continue_on_background", "None");
}

}  // namespace game
