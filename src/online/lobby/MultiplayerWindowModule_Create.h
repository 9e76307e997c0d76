#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "online/lobby/MultiplayerWindowModuleCore.h"
#include "online/lobby/ServerRoomInfo.h"

namespace game::TarnwickOnline {

// The page with the maps, and a form for a new room with a name and perhaps a password.
class MultiplayerWindowModule_Create : public MultiplayerWindowModuleCore {
public:
    static constexpr int ShortestName = 3, LongestName = 24;  // letters

    Ref<InputField> _serverNameField, _serverPasswordField;
    Ref<Toggle> _isPrivateServerCheck, _withBots;
    Ref<GameObject> _passwordRow, _withBotsRow;
    Ref<Transform> _mapsRoot;
    Ref<ToggleGroup> _rootToggleGroup;
    Ref<Text> _mapsTitle;  // says what a tap on a map does
    Ref<GameObject> _nameWarning, _mapWarning, _passwordWarning;

    void Show() override;
    void Hide() override;
    void DrawMapsList();
    void ClearMapsList();
    void RedrawCreateButton();  // called while the player types
    void ChangeIsPrivateStatus(bool on);
    bool IsNamed() const;

    void CreateServer();
    void CreateDefaultServer();
    void ForceCreateServer(const ServerRoomInfo& room);
};

}  // namespace game::TarnwickOnline
