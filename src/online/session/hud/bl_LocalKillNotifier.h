#pragma once

#include <deque>

#include "engine/base/Routine.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "online/session/KillInfo.h"

namespace game::TarnwickOnline {

// Tells this device's player whom he has killed and how many points that gave, one kill after the other.
class bl_LocalKillNotifier : public Component {
public:
    float IndividualShowTime = 2;  // seconds
    Ref<CanvasGroup> staticNotification;
    Ref<Text> NameText, ValueText, ExtraText;

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnLocalKill(const KillInfo& kill);
    Routine ShowQueue();
    void Show(const KillInfo& kill);

    std::deque<KillInfo> queue;  // the first one is being shown
};

}  // namespace game::TarnwickOnline
