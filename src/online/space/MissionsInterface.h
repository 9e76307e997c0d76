#pragma once

#include <optional>
#include <string>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "player/PointerManager.h"

namespace game::TarnwickOnline {

// Tells the players of a space map about their missions, and points the way to the next one.
class MissionsInterface : public Singleton<MissionsInterface> {
public:
    Ref<CanvasGroup> _missionStatusLabel;  // a banner that disappears by itself
    Ref<Text> _missionStatusText, _currentMissionLabel, _leftCountLabel;
    Ref<GameObject> _leftCountHolder, _completeWindow;

    void SetMissionDescription(const std::string& text);  // empty: hides the description
    void ShowLeftCountHolder(bool active);
    void SetLeftCount(int current, int max);
    void ShowMissionStatus(bool isStart);
    void ShowCompleteWindow();
    void HideCompleteWindow();
    void PointTo(std::optional<Vector3> place);

    void Start() override;
    void LateUpdate() override;
    void OnDisable() override;

private:
    Routine Banner();

    RoutineHandle banner;
    std::optional<Vector3> target;
    Ref<PointerManager> pointers;
    Ref<PointerIcon> pointer;
};

}  // namespace game::TarnwickOnline
