#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Task.h"
#include "engine/base/Value.h"
#include "engine/data/Json.h"

namespace game {

// Reports what has happened often enough, and other events, to the service that also sends messages to devices. The
// service learns by a token how to reach this one.
class CloudAnalyticManager : public FirstSingleton<CloudAnalyticManager> {
public:
    struct CloudEvent {
        std::string Name;
        std::vector<int> TargetValues;  // each is reported once: "items_spawned_x10"
        int CurrentValue = 0;           // since the game was started

        RECORD_FIELDS(Name, TargetValues)
    };
    std::vector<CloudEvent> Events;

    static void TryTriggerEvent(std::string_view eventname);
    static void LogEvent(std::string_view eventName, const ValueTable& parameters = {});
    // The second different map in a row is reported once.
    static void TryTriggerMapsEvent(std::string_view currentMapName);

    static void SendAndroidUninstallToken(const std::string& token);
    static Task<> RequestNotificationPermission();

    void AwakeSingleton() override;
    void Start() override;
    void OnDestroy() override;

private:
    void Count(std::string_view eventname);
    void SubscribeToCloudMessaging();
    Task<> FetchToken();
    Routine FetchNativeToken(int maxRetries);
    void OnTokenReceived(const std::string& token);

    bool _subscribedToCloudMessaging = false;
};

}  // namespace game
