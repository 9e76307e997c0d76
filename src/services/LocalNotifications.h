#pragma once

#include <string>

#include "engine/base/Component.h"

namespace game {

// One reminder a day after the first start, and what is reported about notifications.
class LocalNotifications {
public:
    static void Initialize();                   // once, before the first scene
    static void CheckNotificationPermission();  // reports once an installation whether the player allows them
    static void ScheduleNotification();

    static void CreateAnalyticsWaiter(std::string place);
    static void CreateAnalyticsStatusWaiter(bool allowed);

private:
    static void CheckNotificationClick();
};

// These two wait for AnalticsManager, which comes later, and then report.
class LocalNotificationAnalyticsWaiter : public Component {
public:
    std::string Place;

    void Start() override { StartRoutine(Report()); }

private:
    Routine Report();
};

class LocalNotificationStatusWaiter : public Component {
public:
    bool Allowed = false;

    void Start() override { StartRoutine(Report()); }

private:
    Routine Report();
};

}  // namespace game
