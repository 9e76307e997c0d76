#include "services/LocalNotifications.h"

#include "core/DateConverter.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Preferences.h"
#include "engine/platform/Platform.h"
#include "services/AnalticsManager.h"

namespace game {

namespace {

constexpr const char* FIRST_LAUNCH_KEY = "FirstLaunchTime";
constexpr const char* NOTIFICATION_SENT_KEY = "NotificationScheduled";
constexpr const char* NOTIFICATIONS_PERMISSION_SENT = "NotificationsPermissionSent";

void Log(const std::string& text) { LoggerHelper::Log("[Local Notifications] => " + text); }

bool IsAnalyticsReady() { return AnalticsManager::Instance() != nullptr; }

}  // namespace

void LocalNotifications::Initialize() {
    Log("Initializing");
    CheckNotificationClick();
    if (!Preferences().Has(FIRST_LAUNCH_KEY)) {
        Preferences().SetText(FIRST_LAUNCH_KEY, DateConverter::WriteMoment(Time().UtcDate()));
        Preferences().Save();
        Log("First launch detected, time saved");
    }
    if (Preferences().Has(NOTIFICATION_SENT_KEY)) return;
    ScheduleNotification();
    Preferences().SetInt(NOTIFICATION_SENT_KEY, 1);
    Preferences().Save();
}

void LocalNotifications::CheckNotificationClick() {
    const auto& tapped = Platform().notifications.launchedBy;
    if (!tapped) return;
    Log("GAME LAUNCHED FROM NOTIFICATION CLICK!");
    Log(Format("Notification ID: {0}", tapped->id));
    Log("Channel: " + tapped->channel);
    CreateAnalyticsWaiter("day_1_retention");
}

void LocalNotifications::ScheduleNotification() {
    Platform().notifications.Register(
        {.id = "default_channel", .name = "Default Channel", .description = "Generic notifications", .importance = 4});
    Platform().notifications.Schedule({.channel = "default_channel",
                                       .title = Platform().device.applicationName,
                                       .text = "The megamonster is ready to spawn 👀",
                                       .when = Time().LocalDate().AddDays(1)});
    Log("Android notification scheduled for 24 hours from now");
}

void LocalNotifications::CheckNotificationPermission() {
    if (Preferences().Has(NOTIFICATIONS_PERMISSION_SENT)) return Log("Notification permission event already sent");
    Preferences().SetInt(NOTIFICATIONS_PERMISSION_SENT, 1);
    Log("Notification permission event sent");
    const bool allowed = Platform().device.Check("notifications") == Permission::Granted;
    Log(Format("Android notification permission: {0}", allowed));
    CreateAnalyticsStatusWaiter(allowed);
}

void LocalNotifications::CreateAnalyticsWaiter(std::string place) {
    GameObject& object = GameObject::Create("LocalNotificationAnalyticsWaiter");
    object.KeepAcrossScenes();
    object.AddComponent<LocalNotificationAnalyticsWaiter>().Place = std::move(place);
}

void LocalNotifications::CreateAnalyticsStatusWaiter(bool allowed) {
    GameObject& object = GameObject::Create("LocalNotificationStatusWaiter");
    object.KeepAcrossScenes();
    object.AddComponent<LocalNotificationStatusWaiter>().Allowed = allowed;
}

Routine LocalNotificationAnalyticsWaiter::Report() {
    Log("Waiting for AnalticsManager instance...");
    while (!IsAnalyticsReady()) co_await NextFrame();
    Log("AnalticsManager ready, sending analytics event");
    AnalticsManager::OnLocalNotificationsClick(Place);
    Destroy(gameObject);
}

Routine LocalNotificationStatusWaiter::Report() {
    Log("Waiting for AnalticsManager instance...");
    while (!IsAnalyticsReady()) co_await NextFrame();
    Log(Format("AnalticsManager ready, sending permission status: {0}", Allowed));
    AnalticsManager::OnLocalNotificationsStatus(Allowed);
    Destroy(gameObject);
}

}  // namespace game
