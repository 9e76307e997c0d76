#include "boot/ScenesBundlesPersistentDataService.h"

#include <algorithm>

#include "core/LoggerHelper.h"

namespace game {

void ScenesBundlesPersistentDataService::AddScenePath(const std::string& sceneName, const std::string& scenePath) {
    const std::string names = "(" + sceneName + ", " + scenePath + ")";
    LoggerHelper::Log("[SceneBundlePath] Constructor SceneBundlePath" + names);
    _savedData.Change([=](ScenesBundlesPersistentData& data) {
        std::erase_if(data.ScenesData, [&](const SceneBundlePath& path) { return path.SceneName == sceneName; });
        data.ScenesData.push_back({sceneName, scenePath});
    });
    LoggerHelper::Log("[ScenesBundlesPersistentDataService] AddScenePath" + names + ". Saved");
}

void ScenesBundlesPersistentDataService::ClearData(std::string_view sceneName) {
    _savedData.Change([name = std::string(sceneName)](ScenesBundlesPersistentData& data) {
        std::erase_if(data.ScenesData, [&](const SceneBundlePath& path) { return path.SceneName == name; });
    });
}

std::string ScenesBundlesPersistentDataService::GetScenePath(std::string_view sceneName) const {
    for (const SceneBundlePath& path : _savedData->ScenesData)
        if (path.SceneName == sceneName) return path.ScenePath;
    return {};
}

bool ScenesBundlesPersistentDataService::HasScenePath(std::string_view sceneName) const {
    return std::ranges::count(_savedData->ScenesData, sceneName, &SceneBundlePath::SceneName) > 0;
}

void ScenesBundlesPersistentDataService::ClearAllPathsData() {
    _savedData.Change([](ScenesBundlesPersistentData& data) { data.ScenesData.clear(); });
}

}  // namespace game
