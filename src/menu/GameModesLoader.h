#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"

namespace game {

struct GameModeConfig;

// Lists the game modes in the menu, in the order of the remote setting MODES_LIST: first those that can be played, in
// rows of two, then those that are coming soon.
class GameModesLoader : public Component {
public:
    enum class TabType { Popular, New };
    struct Tab {
        TabType Type = TabType::New;
        Ref<Transform> tabParent;
        Ref<GameObject> startmodeBtnPrefab;
    };

    static inline Static<bool> gameModesLoaded{false};

    std::vector<Tab> tabs;
    std::vector<GameModeConfig> gameModes;
    Ref<Transform> soonBorder;
    Ref<GameObject> heading;  // is shown if there are modes

    void LoadGameModesConfigs(const std::vector<GameModeConfig>& modes, TabType type);
    static Transform& CreateHorizontalRow(Transform& parent);

    void Wake() override;
    void OnEnable() override;

private:
    Routine WaitForSettings();
};

}  // namespace game
