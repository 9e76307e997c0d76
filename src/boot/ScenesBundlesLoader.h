#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "boot/PlayAssetDeliveryService.h"
#include "boot/SceneBundleConfig.h"
#include "boot/ScenesBundlesPersistentDataService.h"
#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"

namespace game {

class ScenesBundlesLoadingScreen;

// Owns the packs with maps that are not installed with the game. At start it opens the packs that were downloaded
// before, or downloads them behind its screen; IsProcessing is true until then. Loaded packs stay for the whole run.
class ScenesBundlesLoader : public NewestSingleton<ScenesBundlesLoader> {
public:
    static inline Static<Event<>> OnDownloadScreenClosed;
    static inline Static<Event<>> MapDownloadingStarted;   // before each pack
    static inline Static<Event<>> MapDownloadingFinished;  // after each pack, whether it was loaded or not
    static inline Static<Event<>> DownloadingProcessFinished;
    static inline Static<Event<>> DownloadingInBackgroundChanged;

    static constexpr float DefaultBundleSizeMb = 20;
    static constexpr float RequestTimeoutSeconds = 0.55f;  // for the question how large a pack is

    Ref<ScenesBundlesLoadingScreen> _startDownloadScreen;
    bool MenuLoaded = false;
    bool SendLoadingEvent = false;
    std::vector<float> BundlesSize;  // megabytes of each pack
    int LoadingBundleIndex = 0;
    bool IsDownloading = false;

    // Downloads the missing packs, unless a download is running already.
    void StartDownloading();
    void CloseDownloadScreen();
    void SetDownloadingInBackground(bool value);
    // Call this when the player goes on without waiting for the packs.
    void EndProcessing() { isProcessing = false; }
    // Shows the download screen as if packs were being downloaded.
    void SimulateDownloading();

    bool IsSceneIsBundle(std::string_view sceneName, std::string& bundleName) const;
    bool IsBundleDownloaded(const std::string& bundleName) const;
    // Returns the path of the scene in the pack; empty if it is not known.
    std::string GetScenePath(const std::string& sceneBundleName) const;
    std::string GetMapNameFromBundle(std::string_view bundleName) const { return config.GetSceneName(bundleName); }
    std::string GetCurrentLoadingMapName() const;
    float CurrentProgress() const;  // percentage of all packs together
    std::string GetStatus() const;
    void SaveScenePath(const std::string& sceneName, const PackRef& bundle);
    void RemoveScenePath(std::string_view sceneName);
    std::string LoadScenePath(const std::string& sceneName) const;
    // Opens the first scene of a pack and closes all others. Returns false if the pack has no scene.
    Task<bool> LoadSceneFromBundleAsync(PackRef bundle);

    const SceneBundleConfig& Config() const { return config; }
    ScenesBundlesLoadingScreen* LoadingScreen() const { return _startDownloadScreen.Get(); }
    PlayAssetDeliveryService& DeliveryService() const { return *_playAssetDeliveryService; }
    const std::vector<std::string>& SceneBundlesNames() const { return _sceneBundlesNames; }
    bool GettingBundlesSize() const { return _gettingBundlesSize; }
    bool IsProcessing() const { return isProcessing; }
    bool IsDownloadingInBackground() const { return isDownloadingInBackground; }

    ScenesBundlesLoader() = default;
    void AwakeSingleton() override;
    void Start() override;
    void Update() override;

private:
    Task<> RestoreBundles();
    void StartDownloadProcess();
    Routine GetDownloadSize();
    Routine WaitToStart();
    Task<> DownloadAllScenes();
    Task<bool> TryDownloadSceneBundle(int index);
    Task<PackRef> DownloadScene(std::string bundleName);
    void EndDownload(bool failed);
    void ShowError();
    bool AllLoaded() const { return _loadedBundles.size() >= _sceneBundlesNames.size(); }
    static void RememberDelivery(bool complete);

    SceneBundleConfig config;
    std::vector<std::string> _sceneBundlesNames;
    float _allBundlesSize = 0;
    bool _gettingBundlesSize = true;
    bool isProcessing = true;
    bool isDownloadingInBackground = false;
    std::shared_ptr<PlayAssetDeliveryService> _playAssetDeliveryService;
    std::map<std::string, PackRef> _loadedBundles;
    std::shared_ptr<ScenesBundlesPersistentDataService> PersistentDataService;

    bool _downloadingFresh = false;  // the duration of the download is sent to analytics every second
    double _lastTimeEventCalled = 0;
    double _loadingTotalTime = 0;
    int _lastTimeSent = 0;
};

}  // namespace game
