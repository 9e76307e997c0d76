#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/StoredRecord.h"

namespace game {

struct SceneBundlePath {
    std::string SceneName;
    std::string ScenePath;  // path inside the scene's pack

    RECORD_FIELDS(SceneName, ScenePath)
};

struct ScenesBundlesPersistentData {
    std::vector<SceneBundlePath> ScenesData;

    RECORD_FIELDS(ScenesData)
};

// Remembers the path of each scene in its pack, so that it is known before the pack is opened.
class ScenesBundlesPersistentDataService {
public:
    static constexpr std::string_view DataPath = "/ScenesBundlesData.json";

    explicit ScenesBundlesPersistentDataService(std::unique_ptr<IPersistentDataService> persistentDataService)
        : _savedData(std::move(persistentDataService), DataPath) {}

    void AddScenePath(const std::string& sceneName, const std::string& scenePath);
    void ClearData(std::string_view sceneName);
    std::string GetScenePath(std::string_view sceneName) const;  // empty if none is stored
    bool HasScenePath(std::string_view sceneName) const;
    void ClearAllPathsData();

private:
    StoredRecord<ScenesBundlesPersistentData> _savedData;
};

}  // namespace game
