#pragma once

#include <string>

#include "engine/base/Component.h"

namespace game {

// Shows one reminder a day after the first start, and reports how players deal with notifications.
class LocalNotifications {
public:
    static void Initialize();  // call once, before the first scene
    // Reports whether the player allows notifications, once in each installation.
    static void CheckNotificationPermission();
    static void ScheduleNotification();

    static void CreateAnalyticsWaiter(std::string place);
    static void CreateAnalyticsStatusWaiter(bool allowed);

private:
    static void CheckNotificationClick();
};

// These two components wait until AnalticsManager exists, and then report.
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
