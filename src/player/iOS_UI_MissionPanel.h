#pragma once

// No scene of the game has any of these components.

#include "core/Singleton.h"
#include "engine/ui/Text.h"

namespace game {

// Shows how far the mission of the map is.
class iOS_UI_MissionPanel : public Singleton<iOS_UI_MissionPanel> {
public:
    Ref<GameObject> _missionCompletedWindow, _missionKillPanel, _missionReachPanel;
    Ref<Text> _missionKillValue, _missionReachValue;

    void ShowMissionCompleted();
    void ShowMissionKillPanel();
    void ShowMissionReachPanel();
    void UpdateMissionKillValue(int current, int target);
    void UpdateMissionReachValue(int current, int target);
};

// Marks the screen that is shown when the player dies in a mission.
class iOS_UI_MissionsDeathScreen : public Component {};

}  // namespace game
