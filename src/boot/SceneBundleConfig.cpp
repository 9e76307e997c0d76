/*
 * Answers lookups in the pack list by scanning it from the start, with one shared search for the
 * texts and a separate one for the position.
 */
#include "boot/SceneBundleConfig.h"

namespace game {

namespace {

// The member pointers choose the field to compare and the field to return: BundleName with
// SceneName turns a pack into its scene.
std::string Find(const std::vector<SceneBundleData>& all, std::string SceneBundleData::*key, std::string_view wanted,
                 std::string SceneBundleData::*answer) {
    for (const SceneBundleData& data : all)
        if (data.*key == wanted) return data.*answer;
    return {};
}

}  // namespace

std::string SceneBundleConfig::GetSceneName(std::string_view bundleName) const {
    return Find(SceneBundlesData, &SceneBundleData::BundleName, bundleName, &SceneBundleData::SceneName);
}

std::string SceneBundleConfig::GetSceneDisplayName(std::string_view bundleName) const {
    return Find(SceneBundlesData, &SceneBundleData::BundleName, bundleName, &SceneBundleData::SceneDisplayName);
}

std::string SceneBundleConfig::GetBundleName(std::string_view sceneName) const {
    return Find(SceneBundlesData, &SceneBundleData::SceneName, sceneName, &SceneBundleData::BundleName);
}

// The loader keeps its pack names and sizes in this same order.
int SceneBundleConfig::GetIndexOfScene(std::string_view sceneName) const {
    for (size_t i = 0; i < SceneBundlesData.size(); ++i)
        if (SceneBundlesData[i].SceneName == sceneName) return int(i);
    return -1;
}

}  // namespace game
