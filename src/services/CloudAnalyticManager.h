#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Task.h"
#include "engine/base/Value.h"
#include "engine/data/Json.h"

namespace game {

// Reports events, mostly when something has happened a certain number of times, to the service that can also send push
// messages. The service needs a token to reach this device.
class CloudAnalyticManager : public FirstSingleton<CloudAnalyticManager> {
public:
    struct CloudEvent {
        std::string Name;
        std::vector<int> TargetValues;  // each number is reported once, for example as "items_spawned_x10"
        int CurrentValue = 0;           // count since the game was started

        RECORD_FIELDS(Name, TargetValues)
    };
    std::vector<CloudEvent> Events;

    static void TryTriggerEvent(std::string_view eventname);
    static void LogEvent(std::string_view eventName, const ValueTable& parameters = {});
    // Reports once that the player has opened a second, different map.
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
