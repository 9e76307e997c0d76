#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace game {

class PlayAssetDeliveryService;

enum class BundlesLoadingScreenState { None, LoadingText, Progress, Error };

// Covers the screen while packs are downloaded. It shows the progress, an error, or a plain "Loading".
class ScenesBundlesLoadingScreen : public Component {
public:
    static inline Static<Event<>> OnShown;
    static inline Static<Event<>> OnHidden;

    Ref<GameObject> _root;  // active while the screen is shown
    Ref<GameObject> _progressObject, _onErrorObject, _loadingObject;
    Ref<Slider> _progressSlider;
    Ref<Text> _progressPercentText, _progressMbText, _downloadingText;
    Ref<Button> _skipButton, _retryButton, _continueButton;
    bool Shown = false;

    void Initialize(std::shared_ptr<PlayAssetDeliveryService> service);
    void SetBundlesSizes(std::vector<float> bundlesSize, float totalSizeMb);
    // `prepare`: the download is still being prepared, so the numbers are hidden.
    void ShowProgress(bool prepare);
    void ShowError(std::function<void()> onRetry, std::function<void()> onClose);
    void ShowLoadingText();
    void Hide();

    std::string GetCurrentLoadingMapName() const;
    float LoadedPrevBundlesSizeMb(int currentIndex) const;

    void OnCloseButtonClick();
    void OnRetryButtonClick();
    void OnContinueButtonClick();

    void Wake() override;
    void Update() override;

private:
    void Show(BundlesLoadingScreenState state);
    void Announce();

    std::shared_ptr<PlayAssetDeliveryService> _service;
    float _totalSizeMb = 0;
    std::vector<float> _bundlesSize;
    int _prevLoadingBundleIndex = -1;
    bool _checkingResources = false;
    BundlesLoadingScreenState _screenState = BundlesLoadingScreenState::None;
    std::function<void()> _onCloseClick, _onRetryClick;
};

}  // namespace game
