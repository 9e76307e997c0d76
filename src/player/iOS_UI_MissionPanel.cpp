#include "player/iOS_UI_MissionPanel.h"

#include "core/Format.h"

namespace game {

void iOS_UI_MissionPanel::UpdateMissionKillValue(int current, int target) {
    if (killText) killText->SetText(Format("{0}/{1}", current, target));
}

void iOS_UI_MissionPanel::UpdateMissionReachValue(int current, int target) {
    if (reachText) reachText->SetText(Format("{0}/{1}", current, target));
}

void iOS_UI_MissionPanel::ShowMissionCompleted() {
    if (missionCompletedWindow) missionCompletedWindow->SetActive(true);
}

}  // namespace game
