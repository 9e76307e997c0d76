#pragma once

#include "online/lobby/GameMode.h"
#include "online/lobby/MultiplayerWindowModuleCore.h"

namespace game::TarnwickOnline {

// The page on which the player chooses a mode.
class MultiplayerWindowModule_Lobby : public MultiplayerWindowModuleCore {
public:
    enum class WorkspaceType { Kelvary, Modes, KillOrDie };

    Ref<GameObject> _kelvaryPanel;  // the modes to choose from
    Ref<GameObject> _modesPanel;    // shown instead of the modes: the battle of teams
    WorkspaceType SelectedWorkspace = WorkspaceType::Kelvary;

    void Show() override;
    void SetWorkspace(WorkspaceType workspace);

    // Enters the fullest room of the map that has a free place and no password, or creates a new one.
    static void ClickPlay(GameMode mode, const std::string& map);
};

}  // namespace game::TarnwickOnline
