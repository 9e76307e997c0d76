#include "boot/ScenesBundlesPersistentDataService.h"

#include <algorithm>

#include "core/LoggerHelper.h"

namespace game {

ScenesBundlesPersistentDataService::ScenesBundlesPersistentDataService(
    std::unique_ptr<IPersistentDataService> persistentDataService)
    : _persistentDataService(std::move(persistentDataService)) {
    bool newFile;
    _savedData = _persistentDataService->LoadData<ScenesBundlesPersistentData>(DataPath, newFile);
}

void ScenesBundlesPersistentDataService::AddScenePath(const std::string& sceneName, const std::string& scenePath) {
    const std::string names = "(" + sceneName + ", " + scenePath + ")";
    ClearData(sceneName);
    LoggerHelper::Log("[SceneBundlePath] Constructor SceneBundlePath" + names);
    _savedData.ScenesData.push_back({sceneName, scenePath});
    SaveData();
    LoggerHelper::Log("[ScenesBundlesPersistentDataService] AddScenePath" + names + ". Saved");
}

void ScenesBundlesPersistentDataService::ClearData(std::string_view sceneName) {
    std::erase_if(_savedData.ScenesData, [&](const SceneBundlePath& path) { return path.SceneName == sceneName; });
}

void ScenesBundlesPersistentDataService::SaveData() { _persistentDataService->SaveData(DataPath, _savedData); }

std::string ScenesBundlesPersistentDataService::GetScenePath(std::string_view sceneName) const {
    for (const SceneBundlePath& path : _savedData.ScenesData)
        if (path.SceneName == sceneName) return path.ScenePath;
    return {};
}

bool ScenesBundlesPersistentDataService::HasScenePath(std::string_view sceneName) const {
    return std::any_of(_savedData.ScenesData.begin(), _savedData.ScenesData.end(),
                       [&](const SceneBundlePath& path) { return path.SceneName == sceneName; });
}

void ScenesBundlesPersistentDataService::ClearAllPathsData() {
    _savedData.ScenesData.clear();
    SaveData();
}

}  // namespace game
