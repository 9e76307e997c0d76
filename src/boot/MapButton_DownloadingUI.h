#pragma once

#include "boot/IMapButton.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace game {

// Shows on a map's button that the map's pack is missing, or how much of it is downloaded.
class MapButton_DownloadingUI : public Component {
public:
    Ref<GameObject> _downloadBundleUI, _downloadingProgressBundleUI;
    Ref<Text> _progressPercentText, _progressMbText;
    Ref<Slider> _progressSlider;

    // `onFinished` is true when the download of a pack has just ended.
    void CheckMapStatus(bool onFinished);

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Start() override { StartRoutine(WaitForMap()); }
    void Update() override;

private:
    static constexpr float _logInterval = 1.5f;  // real seconds

    Routine WaitForMap();
    void OnMapDownloadingStarted() { CheckMapStatus(false); }
    void OnMapDownloadingFinished();
    void OnDownloadingProcessFinished();
    void OnDownloadingInBackgroundChanged();
    void ShowBadge(bool on);
    void ShowDownloadButton();
    void ShowProgress();
    void HideProgress();
    void Display(float fraction);
    float GetBundleSizeMb();
    void LogStatus(std::string_view text) const;

    Ref<IMapButton> _mapButton;
    int _currentIndex = 0;
    bool _firstStatusInit = false;
    bool _isDownoading = false;  // the pack of this map is being downloaded
    float _bundleSizeMb = 0;
    double _lastLogTime = 0;
};

}  // namespace game
