#pragma once

#include "online/lobby/GameMode.h"
#include "online/lobby/MultiplayerWindowModuleCore.h"

namespace game::TarnwickOnline {

// The choice of what to play.
class MultiplayerWindowModule_Lobby : public MultiplayerWindowModuleCore {
public:
    enum class WorkspaceType { Kelvary, Modes, KillOrDie };

    Ref<GameObject> _kelvaryPanel;  // the modes to choose from
    Ref<GameObject> _modesPanel;    // in its place: the battle of teams
    WorkspaceType SelectedWorkspace = WorkspaceType::Kelvary;

    void Show() override;
    void SetWorkspace(WorkspaceType workspace);

    // Into the fullest room of the map that has a place left for anybody, or else into a new one.
    static void ClickPlay(GameMode mode, const std::string& map);
};

}  // namespace game::TarnwickOnline
