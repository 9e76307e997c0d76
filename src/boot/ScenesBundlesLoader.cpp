/*
 * Fetches the configured map packs one after the other, holds them in _loadedBundles and stores
 * their scene paths. Start either restores packs already delivered for this application version or
 * measures the sizes and then downloads; an incomplete restore goes on to the download as well.
 * Events around each pack let listeners refresh themselves, so the state they read is updated
 * before each event. The configuration, _sceneBundlesNames and BundlesSize share one index.
 * IsDownloading keeps a second run from starting, while isProcessing stays set until everything is
 * loaded or the download screen is closed.
 */
#include "boot/ScenesBundlesLoader.h"

#include "boot/ScenesBundlesLoadingScreen.h"
#include "core/Format.h"
#include "core/JSONDataService.h"
#include "core/LoggerHelper.h"
#include "engine/base/Clock.h"
#include "engine/base/Scenes.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/platform/Platform.h"
#include "services/AnalticsManager.h"

namespace game {

void ScenesBundlesLoader::AwakeSingleton() {
    isProcessing = true;
    LoggerHelper::Log("[ScenesBundlesLoader] Awake()");
    gameObject.KeepAcrossScenes();
    if (auto shipped = Resources().Load<SceneBundleConfig>("Configs/SceneBundleConfig")) config = *shipped;
    for (const SceneBundleData& data : config.SceneBundlesData) _sceneBundlesNames.push_back(data.BundleName);
    // Gives each pack a size from the start, so that an index from the configuration is valid here
    // even before the sizes are queried.
    BundlesSize.assign(_sceneBundlesNames.size(), DefaultBundleSizeMb);
    _playAssetDeliveryService = std::make_shared<PlayAssetDeliveryService>();
    // The screen receives the service itself, so the service has to be created first.
    if (_startDownloadScreen) _startDownloadScreen->Initialize(_playAssetDeliveryService);
    PersistentDataService = std::make_shared<ScenesBundlesPersistentDataService>(std::make_unique<JSONDataService>());
}

void ScenesBundlesLoader::Start() {
    LoggerHelper::Log("[ScenesBundlesLoader] Start()");
    // Both values must match. After an update of the application the stored version differs, and
    // the full download process runs even if the flag is still 1.
    if (Preferences().GetInt("PAD_DOWNLOADED") == 1 &&
        Preferences().GetText("PAD_VERSION") == Platform().device.applicationVersion)
        RestoreBundles();
    else
        StartDownloadProcess();
}

// Stores the version together with the flag, since Start accepts the flag only for the same
// version. A stored 0 sends the next start to the download process.
void ScenesBundlesLoader::RememberDelivery(bool complete) {
    Preferences().SetText("PAD_VERSION", Platform().device.applicationVersion);
    Preferences().SetInt("PAD_DOWNLOADED", complete ? 1 : 0);
    Preferences().Save();
}

Task<> ScenesBundlesLoader::RestoreBundles() {
    // Makes StartDownloading return at once while the restore is using the delivery service.
    IsDownloading = true;
    bool failed = false;
    try {
        for (const std::string& name : _sceneBundlesNames) {
            const PackRef bundle = co_await _playAssetDeliveryService->LoadAssetBundleAsync(name);
            const std::string sceneName = config.GetSceneName(name);
            if (bundle) {
                _loadedBundles[name] = bundle;
                LoggerHelper::Log("[ScenesBundlesLoader] RestoreSceneBundle " + name + ", restored successfully");
                SaveScenePath(sceneName, bundle);
            } else {
                // One failed pack does not end the loop. Its stored path is removed, so that
                // GetScenePath can't hand out a path for a pack that did not load.
                failed = true;
                RemoveScenePath(sceneName);
                LoggerHelper::Log("[ScenesBundlesLoader] RestoreBundles() failed to load bundle " + name);
            }
        }
        LoggerHelper::Log(
            Format("[ScenesBundlesLoader] RestoreBundles() finished, restored {0} bundles", _loadedBundles.size()));
        if (failed)
            LoggerHelper::LogError("Failed to restore one or more scene bundles");
        else
            LoggerHelper::Log("All scene bundles restored successfully");
    } catch (const std::exception& error) {
        LoggerHelper::Log(std::string("[ScenesBundlesLoader] RestoreBundles() catch ") + error.what());
        LoggerHelper::Log("[ScenesBundlesLoader] RestoreBundles() Exception IsDownloading: False");
    }
    // Must be cleared before StartDownloadProcess below, because StartDownloading does nothing
    // while it is set.
    IsDownloading = false;
    // The packs actually held decide, not the failed flag, so a restore cut short by an exception
    // also goes on to the download. That download skips the packs restored here.
    if (AllLoaded()) {
        isProcessing = false;
    } else {
        RememberDelivery(false);
        StartDownloadProcess();
    }
}

void ScenesBundlesLoader::StartDownloadProcess() {
    if (_startDownloadScreen) _startDownloadScreen->ShowProgress(true);
    // The size routine has to start first: it sets _gettingBundlesSize, which WaitToStart polls.
    // In the other order WaitToStart could find the flag unset and begin without the sizes.
    StartRoutine(GetDownloadSize());
    StartRoutine(WaitToStart());
}

Routine ScenesBundlesLoader::GetDownloadSize() {
    LoggerHelper::Log("[ScenesBundlesLoader] 1 GetDownloadSize()");
    _gettingBundlesSize = true;
    _allBundlesSize = 0;
    if (_sceneBundlesNames.empty()) {
        LoggerHelper::LogWarning("[PAD] No scene bundles configured.");
        // Every way out of this routine has to clear the flag, or WaitToStart would wait forever.
        _gettingBundlesSize = false;
        co_return;
    }
    // Zero marks a size that is still being queried; the badges on the map buttons do not keep it
    // as final.
    BundlesSize.assign(_sceneBundlesNames.size(), 0);
    LoggerHelper::Log("[ScenesBundlesLoader] 2 GetDownloadSize()");
    for (size_t i = 0; i < _sceneBundlesNames.size(); ++i) {
        const std::string name = _sceneBundlesNames[i];
        LoggerHelper::Log("[ScenesBundlesLoader] 3 GetDownloadSize() for " + name);
        const std::shared_ptr<PackSizeQuery> operation = Platform().packs.QuerySize(name);
        LoggerHelper::Log("[ScenesBundlesLoader] 3.5 GetDownloadSize() for " + name);
        const double startTime = Time().RealNow();
        // Stays in force on a timeout or an error, so one failed query neither stops the routine
        // nor leaves its pack out of the total.
        float size = DefaultBundleSizeMb;
        while (!operation->isDone) {
            LoggerHelper::Log("[ScenesBundlesLoader] 5 !operation.IsDone");
            // The limit applies to each query by itself, as startTime is taken anew for each pack.
            // Leaving the loop with isDone still false is how the code below recognises the
            // timeout.
            if (Time().RealNow() - startTime >= RequestTimeoutSeconds) break;
            co_await NextFrame();
        }
        if (!operation->isDone) {
            LoggerHelper::LogError("[PAD] GetDownloadSize timeout for '" + name + "'. Using default size.");
        } else {
            LoggerHelper::Log("[ScenesBundlesLoader] 6 operation.IsDone");
            if (operation->error.empty()) {
                // Converts bytes to megabytes of 1024 * 1024 bytes: 157286400 becomes 150.
                // Dividing as double keeps the fraction that an integer division would drop.
                size = float(double(operation->bytes) / 1048576);
                LoggerHelper::Log(Format("[PAD] Bundle '{0}' size: {1:F2} MB", name, size));
            } else {
                LoggerHelper::LogError(
                    Format("[PAD] GetDownloadSize failed for '{0}'. Error: {1}. Using default size "
                           "{2} MB.",
                           name, operation->error, DefaultBundleSizeMb));
            }
        }
        BundlesSize[i] = size;
        _allBundlesSize += size;
    }
    LoggerHelper::Log(
        Format("[ScenesBundlesLoader] 4 GetDownloadSize() Total bundles size: {0:F2} MB", _allBundlesSize));
    _gettingBundlesSize = false;
}

Routine ScenesBundlesLoader::WaitToStart() {
    while (_gettingBundlesSize) co_await NextFrame();
    if (_startDownloadScreen) _startDownloadScreen->SetBundlesSizes(BundlesSize, _allBundlesSize);
    StartDownloading();
}

void ScenesBundlesLoader::StartDownloading() {
    LoggerHelper::Log(Format("[ScenesBundlesLoader] StartDownloading() 0 IsDownloading: {0}", IsDownloading));
    // The retry on the error screen comes through here too, so a repeated request during a
    // download has no effect.
    if (IsDownloading) return;
    LoggerHelper::Log("[ScenesBundlesLoader] StartDownloading() 1");
    DownloadAllScenes();
}

// Runs through all packs even if some fail. The lines after the try block are reached on success,
// failure and exception alike, so the flags are reset and the final event is raised in each case.
Task<> ScenesBundlesLoader::DownloadAllScenes() {
    if (IsDownloading) co_return;
    try {
        LoadingBundleIndex = 0;
        _lastTimeEventCalled = Time().RealNow();
        // Set before the first co_await, so that a call arriving while this one is suspended is
        // turned away.
        IsDownloading = _downloadingFresh = true;
        LoggerHelper::Log(Format("[ScenesBundlesLoader] DownloadAllScenes IsDownloading: {0}", IsDownloading));
        if (!isDownloadingInBackground && _startDownloadScreen) _startDownloadScreen->ShowProgress(false);
        bool failed = false;
        for (int i = 0; i < int(_sceneBundlesNames.size()); ++i)
            if (!co_await TryDownloadSceneBundle(i)) failed = true;
        EndDownload(failed);
    } catch (const std::exception& error) {
        LoggerHelper::Log(std::string("[ScenesBundlesLoader] DownloadSceneBundle catch ") + error.what());
        _downloadingFresh = false;
        // EndDownload clears IsDownloading before it reports missing packs. An exception after
        // that point therefore does not bring up the error a second time.
        if (IsDownloading) {
            IsDownloading = false;
            ShowError();
            LoggerHelper::Log("[ScenesBundlesLoader] DownloadAllScenes Exception IsDownloading: False");
        }
    }
    // Comes after EndDownload, which still needs the old value to decide whether the error may
    // appear on the screen.
    SetDownloadingInBackground(false);
    _downloadingFresh = false;
    LoggerHelper::Log(Format("[ScenesBundlesLoader] DownloadAllScenes finally IsDownloading: {0}", IsDownloading));
    // Cleared before the event: listeners check it at once, and the map buttons offer a missing
    // pack for download only when no download is running.
    IsDownloading = false;
    DownloadingProcessFinished->Raise();
}

// Returns whether the pack is available afterwards. One that is already held succeeds without a
// request or events, which lets a retry fetch only what is missing.
Task<bool> ScenesBundlesLoader::TryDownloadSceneBundle(int index) {
    // Listeners compare this index with their own map's, so it has to be set before the started
    // event.
    LoadingBundleIndex = index;
    const std::string name = _sceneBundlesNames[index];
    LoggerHelper::Log("[ScenesBundlesLoader] TryDownloadSceneBundle " + name);
    if (_loadedBundles.contains(name)) co_return true;
    MapDownloadingStarted->Raise();
    const PackRef bundle = co_await DownloadScene(name);
    if (bundle) {
        // Stored before the finished event below, because a map button takes a pack that is still
        // absent then as failed.
        _loadedBundles[name] = bundle;
        LoggerHelper::Log("[ScenesBundlesLoader] DownloadSceneBundle " + name + ", loaded successfully");
        SaveScenePath(config.GetSceneName(name), bundle);
    } else {
        LoggerHelper::Log("[ScenesBundlesLoader] DownloadSceneBundle " + name +
                          ", bundle == null OnDownloadFailed(), try next");
    }
    MapDownloadingFinished->Raise();
    co_return bundle != nullptr;
}

Task<PackRef> ScenesBundlesLoader::DownloadScene(std::string bundleName) {
    const PackRef bundle = co_await _playAssetDeliveryService->LoadAssetBundleAsync(bundleName);
    if (bundle)
        LoggerHelper::Log("Bundle loaded: " + bundleName);
    else
        LoggerHelper::LogError("Bundle load failed: " + bundleName);
    co_return bundle;
}

void ScenesBundlesLoader::EndDownload(bool failed) {
    if (failed)
        LoggerHelper::LogError("Failed to download one or more scene bundles");
    else
        LoggerHelper::Log("All scene bundles loaded successfully");
    LoggerHelper::Log(Format("[ScenesBundlesLoader] DownloadAllScenes loaded: {0}/{1} bundles", _loadedBundles.size(),
                             _sceneBundlesNames.size()));
    // The failed flag only chooses the log line above; what is held in _loadedBundles decides the
    // outcome.
    if (AllLoaded()) {
        LoggerHelper::Log("[ScenesBundlesLoader] DownloadedAllScenes CloseDownloadScreen");
        CloseDownloadScreen();
        // Lets the next start of the same application version restore the packs instead of going
        // through the size query and the download screen.
        RememberDelivery(true);
        isProcessing = false;
        AnalticsManager::SendEvent("loading_files_status", "completed", "None");
        return;
    }
    std::string missing;
    for (const std::string& name : _sceneBundlesNames)
        if (!_loadedBundles.contains(name)) missing += name + ", ";
    // Has to happen before ShowError, whose retry calls StartDownloading and would otherwise be
    // ignored.
    IsDownloading = false;
    const std::string text = "Some bundles not loaded. Missing bundles: " + missing;
    if (isDownloadingInBackground) {
        LoggerHelper::Log("[ScenesBundlesLoader] DownloadAllScenes 2 " + text + ". WasDownloadingInBackground");
    } else {
        LoggerHelper::Log("[ScenesBundlesLoader] DownloadAllScenes 1 " + text + ". ShowError");
        ShowError();
    }
}

// The first callback retries and the second closes the screen without the missing packs. Both
// capture this, so the loader must outlive the screen's use of them.
void ScenesBundlesLoader::ShowError() {
    if (_startDownloadScreen)
        _startDownloadScreen->ShowError([this] { StartDownloading(); }, [this] { CloseDownloadScreen(); });
}

void ScenesBundlesLoader::Update() {
    if (!_downloadingFresh) return;
    const double now = Time().RealNow();
    if (now - _lastTimeEventCalled < 1) return;
    // Adds the real time that has passed, not a fixed second, so a long frame is counted in full.
    // The total carries on over a retry, but the pause in between is left out because
    // DownloadAllScenes resets the starting point.
    _loadingTotalTime += now - _lastTimeEventCalled;
    _lastTimeEventCalled = now;
    // Sends each whole second at most once. If the total jumps from 5.1 to 8.2, 5 is followed by
    // 8.
    if (const int seconds = int(_loadingTotalTime); seconds != _lastTimeSent) {
        _lastTimeSent = seconds;
        AnalticsManager::SendEvent("loading_files_progress", std::to_string(seconds), "None");
    }
}

void ScenesBundlesLoader::CloseDownloadScreen() {
    LoggerHelper::Log("[ScenesBundlesLoader] CloseDownloadScreen()");
    if (_startDownloadScreen) _startDownloadScreen->Hide();
    // Cleared before the event, so that listeners already see the loader as finished. This also
    // happens when the player closes the screen with packs still missing.
    isProcessing = false;
    OnDownloadScreenClosed->Raise();
}

void ScenesBundlesLoader::SetDownloadingInBackground(bool value) {
    LoggerHelper::Log(Format("[ScenesBundlesLoader] SetDownloadingInBackground {0}", value));
    // The exchange stores the new value and returns the old one, so the event is raised only on a
    // real change and its listeners read the new state.
    if (std::exchange(isDownloadingInBackground, value) != value) DownloadingInBackgroundChanged->Raise();
}

// Puts the loader into its downloading state without requesting a pack. While IsDownloading is
// set, StartDownloading returns without doing anything.
void ScenesBundlesLoader::SimulateDownloading() {
    LoggerHelper::Log("[ScenesBundlesLoader] SimulateDownloading()");
    SetDownloadingInBackground(false);
    LoadingBundleIndex = 0;
    IsDownloading = _downloadingFresh = true;
    _lastTimeEventCalled = Time().RealNow();
    if (_startDownloadScreen) _startDownloadScreen->ShowProgress(false);
}

// Overwrites bundleName in every case; it ends up empty when the scene has no pack.
bool ScenesBundlesLoader::IsSceneIsBundle(std::string_view sceneName, std::string& bundleName) const {
    bundleName = config.GetBundleName(sceneName);
    return !bundleName.empty();
}

bool ScenesBundlesLoader::IsBundleDownloaded(const std::string& bundleName) const {
    LoggerHelper::Log("[ScenesBundlesLoader] IsBundleDownloaded " + bundleName);
    // Counts only packs held in this run. A scene path stored by an earlier run does not make a
    // pack downloaded.
    return _loadedBundles.contains(bundleName);
}

// Expects the pack's name, not the scene's. A held pack answers with its first scene, and only a
// pack that is not held falls back to the stored path. A held pack without scenes gives an empty
// text.
std::string ScenesBundlesLoader::GetScenePath(const std::string& sceneBundleName) const {
    if (!_loadedBundles.empty()) LoggerHelper::Log("[ScenesBundlesLoader] GetScenePath 1  _loadedBundles.Count > 0");
    const auto found = _loadedBundles.find(sceneBundleName);
    if (found == _loadedBundles.end()) {
        LoggerHelper::Log("[ScenesBundlesLoader] GetScenePath 2 bundle == null");
        return LoadScenePath(config.GetSceneName(sceneBundleName));
    }
    const auto& paths = found->second->ScenePaths();
    if (!paths.empty()) return paths.front();
    LoggerHelper::LogError("No scene found in bundle " + found->second->Name());
    return {};
}

std::string ScenesBundlesLoader::GetCurrentLoadingMapName() const {
    // Also covers an empty pack list, where even index 0 is out of range.
    if (LoadingBundleIndex < 0 || LoadingBundleIndex >= int(_sceneBundlesNames.size())) return {};
    return config.GetSceneDisplayName(_sceneBundlesNames[LoadingBundleIndex]);
}

// Gives a percentage in which each pack weighs the same, whatever its size. With four packs, index
// 1 and half of that pack loaded, it is (1 + 0.5) / 4 * 100 = 37.5. The test for an empty list
// also prevents a division by zero.
float ScenesBundlesLoader::CurrentProgress() const {
    if (_sceneBundlesNames.empty()) return 100;
    return (float(LoadingBundleIndex) + _playAssetDeliveryService->Fraction()) / float(_sceneBundlesNames.size()) * 100;
}

std::string ScenesBundlesLoader::GetStatus() const {
    if (_playAssetDeliveryService) return _playAssetDeliveryService->Status();
    LoggerHelper::Log("[ScenesBundlesLoader] GetStatus() _playAssetDeliveryService == null");
    return {};
}

void ScenesBundlesLoader::SaveScenePath(const std::string& sceneName, const PackRef& bundle) {
    // A pack without scenes leaves a path stored earlier untouched.
    if (!bundle || bundle->ScenePaths().empty()) return;
    const std::string& path = bundle->ScenePaths().front();
    LoggerHelper::Log("[ScenesBundlesLoader] SaveScenePath(" + sceneName + ", " + path + ")");
    PersistentDataService->AddScenePath(sceneName, path);
}

void ScenesBundlesLoader::RemoveScenePath(std::string_view sceneName) { PersistentDataService->ClearData(sceneName); }

std::string ScenesBundlesLoader::LoadScenePath(const std::string& sceneName) const {
    const std::string path = PersistentDataService->GetScenePath(sceneName);
    LoggerHelper::Log("[ScenesBundlesLoader] LoadScenePath  sceneName: " + sceneName + ", returned scenePath: " + path);
    return path;
}

// Loads the pack's first scene and returns true once loading is done, or false if the pack has no
// scene. The pack must not be null. It is taken by value, so the coroutine holds its own reference
// while it waits.
Task<bool> ScenesBundlesLoader::LoadSceneFromBundleAsync(PackRef bundle) {
    if (bundle->ScenePaths().empty()) {
        LoggerHelper::LogError("No scene found in bundle " + bundle->Name());
        co_return false;
    }
    const auto load = GetScenes().Load(bundle->ScenePaths().front());
    co_await load->Done();
    co_return true;
}

}  // namespace game
