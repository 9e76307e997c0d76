#include "player/iOS_UI_MissionPanel.h"

#include "core/Format.h"

namespace game {

static void Reveal(const Ref<GameObject>& part) {
    if (part) part->SetActive(true);
}
void iOS_UI_MissionPanel::ShowMissionCompleted() { Reveal(_missionCompletedWindow); }
void iOS_UI_MissionPanel::ShowMissionKillPanel() { Reveal(_missionKillPanel); }
void iOS_UI_MissionPanel::ShowMissionReachPanel() { Reveal(_missionReachPanel); }

static void WriteProgress(const Ref<Text>& label, int current, int target) {
    if (label) label->SetText(Format("{0}/{1}", current, target));
}
void iOS_UI_MissionPanel::UpdateMissionKillValue(int current, int target) {
    WriteProgress(_missionKillValue, current, target);
}
void iOS_UI_MissionPanel::UpdateMissionReachValue(int current, int target) {
    WriteProgress(_missionReachValue, current, target);
}

}  // namespace game
