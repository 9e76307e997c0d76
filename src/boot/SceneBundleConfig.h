#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"

namespace game {

// A map that is not installed with the game but comes in a pack.
struct SceneBundleData {
    std::string SceneDisplayName;  // name on the download screen
    std::string SceneName;         // also the id that map buttons carry
    std::string BundleName;

    RECORD_FIELDS(SceneDisplayName, SceneName, BundleName)
};

// The packs with maps, in the order of their download. If several match a name, the first one counts. For an unknown
// name the functions return an empty text.
struct SceneBundleConfig {
    std::vector<SceneBundleData> SceneBundlesData;

    std::string GetSceneName(std::string_view bundleName) const;
    std::string GetSceneDisplayName(std::string_view bundleName) const;
    std::string GetBundleName(std::string_view sceneName) const;
    int GetIndexOfScene(std::string_view sceneName) const;  // -1 if there is none

    RECORD_FIELDS(SceneBundlesData)
};

}  // namespace game
