#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/data/Json.h"
#include "engine/ui/Text.h"

namespace game {

// One tip for the loading screen.
struct LoadingTutorialData {
    std::string Name;         // for analytics
    std::string Description;  // the text that the player reads
    std::string Prefab;       // resource with the tip's picture

    RECORD_FIELDS(Name, Description, Prefab)
};

// Shows a tip every time the loading screen opens, never the same twice in a row.
class LoadingTutorial : public Component {
public:
    Ref<Transform> _tutorialPrefabRoot;
    Ref<Text> _description;
    bool _random = true;  // false: the tips come in their order

    void ShowTutorial();
    void ShowTutorial(int index);

    void OnEnable() override;

private:
    int RandomIndex() const;

    std::vector<std::shared_ptr<LoadingTutorialData>> _loadingTutorialData;
    Ref<GameObject> _tutorialUI;
    int _lastIndex = -1;
};

}  // namespace game
