#include "boot/LoadingTutorial.h"

#include "core/LoggerHelper.h"
#include "engine/base/RandomSource.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "services/AnalticsManager.h"

namespace game {

void LoadingTutorial::OnEnable() {
    if (_loadingTutorialData.empty())
        _loadingTutorialData = Resources().LoadAll<LoadingTutorialData>("Configs/LoadingTutorials");
    _lastIndex = Preferences().GetInt("LoadingTutorialIndex", -1);
    if (!_loadingTutorialData.empty()) ShowTutorial();
}

void LoadingTutorial::ShowTutorial() {
    Destroy(_tutorialUI);
    _tutorialUI = {};
    const bool first = Preferences().GetInt("LoadingFirstTutorialShown") != 1;
    if (first) {
        ShowTutorial(0);
        LoggerHelper::Log("[LoadingTutorial] First tutorial shown");
        Preferences().SetInt("LoadingFirstTutorialShown", 1);
    } else {
        const int next = _random ? RandomIndex() : _lastIndex + 1;
        ShowTutorial(next >= 0 && next < int(_loadingTutorialData.size()) ? next : 0);
    }
    Preferences().SetInt("LoadingTutorialIndex", _lastIndex);
    Preferences().Save();
    AnalticsManager::SendEvent("loading_tutorial_shown", _loadingTutorialData[_lastIndex]->Name, "None");
}

int LoadingTutorial::RandomIndex() const {
    const int count = int(_loadingTutorialData.size());
    int index = Random().Range(0, count);
    for (int tries = 0; index == _lastIndex && tries < 10; ++tries) index = Random().Range(0, count);
    return index;
}

void LoadingTutorial::ShowTutorial(int index) {
    _lastIndex = index;
    const LoadingTutorialData& tip = *_loadingTutorialData[index];
    GameObject* picture = Resources().Load<GameObject>(tip.Prefab);
    if (picture && _tutorialPrefabRoot) {
        _tutorialUI = Ref<GameObject>(Instantiate(*picture, _tutorialPrefabRoot.Get()));
        _tutorialUI->SetActive(true);
    }
    if (_description) _description->SetText(tip.Description);
}

}  // namespace game
