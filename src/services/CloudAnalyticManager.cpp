#include "services/CloudAnalyticManager.h"

#include <algorithm>

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/platform/Platform.h"
#include "services/AF_EventsHandler.h"

namespace game {

namespace {

constexpr int tokenAttempts = 5;

std::string TextOf(const Value& value) {
    if (auto text = value.To<std::string>()) return *text;
    std::string json = GeneralJson::Write(value);
    if (value.Is<bool>()) json[0] = char(std::toupper(uint8_t(json[0])));
    return json;
}

}  // namespace

// --- Events ---

void CloudAnalyticManager::TryTriggerEvent(std::string_view eventname) {
    if (CloudAnalyticManager* manager = Instance()) manager->Count(eventname);
}

void CloudAnalyticManager::Count(std::string_view eventname) {
    const auto event = std::ranges::find(Events, eventname, &CloudEvent::Name);
    if (event == Events.end()) return LoggerHelper::LogError("There's no a suitable event");
    const std::string key = event->Name + "CurStep";
    const int index = Preferences().GetInt(key);
    if (index < 0 || index >= int(event->TargetValues.size()))
        return LoggerHelper::Log("Event [" + event->Name + "] already has been triggered with all values");
    if (++event->CurrentValue != event->TargetValues[index]) return;
    LogEvent(Format("{0}_x{1}", event->Name, event->CurrentValue));
    LoggerHelper::Log(Format("Event {0} sent with value: {1}", event->Name, event->CurrentValue));
    Preferences().SetInt(key, index + 1);
}

void CloudAnalyticManager::LogEvent(std::string_view eventName, const ValueTable& parameters) {
    ValueTable typed;  // the service accepts only whole numbers, fractions and texts
    for (const auto& [name, value] : parameters)
        typed.Set(name, value.Is<int>() || value.Is<float>() || value.Is<double>() ? value : Value(TextOf(value)));
    Platform().Analytics("cloud").Report(std::string(eventName), typed);
}

void CloudAnalyticManager::TryTriggerMapsEvent(std::string_view currentMapName) {
    if (Preferences().GetText("LastMapName") == currentMapName) return;
    Preferences().SetText("LastMapName", currentMapName);
    const int opened = Preferences().GetInt("OpenedMaps") + 1;
    Preferences().SetInt("OpenedMaps", opened);
    if (opened == 2) LogEvent("two_maps_opened");
}

// --- Messages to this device ---

void CloudAnalyticManager::AwakeSingleton() {
    if (const auto events = Resources().Load<std::vector<CloudEvent>>("Configs/CloudEvents")) Events = *events;
    RequestNotificationPermission();
}

Task<> CloudAnalyticManager::RequestNotificationPermission() {
    if (Platform().device.Check("notifications") != Permission::Granted)
        co_await Platform().device.Request("notifications");
}

void CloudAnalyticManager::Start() {
    const std::string& status = Platform().push.status;
    if (status != "Available") return LoggerHelper::LogError("Push messages cannot be used here: " + status);
    LoggerHelper::Log("The service for push messages is ready");
    SubscribeToCloudMessaging();
}

void CloudAnalyticManager::SubscribeToCloudMessaging() {
    PushMessages& push = Platform().push;
    push.OnToken.Add(*this, &CloudAnalyticManager::OnTokenReceived);
    push.OnMessage.Add(*this, [](const PushMessage& message) {
        LoggerHelper::Log("A push message arrived");
        if (!message.title.empty() || !message.text.empty())
            LoggerHelper::Log("Its title: " + message.title + ", its text: " + message.text);
    });
    _subscribedToCloudMessaging = true;
    FetchToken();
}

Task<> CloudAnalyticManager::FetchToken() {
    std::string token, problem;
    try {
        token = co_await Platform().push.FetchToken();
    } catch (const std::exception& error) {
        problem = error.what();
    }
    if (problem.empty()) {
        OnTokenReceived(token);
    } else {
        LoggerHelper::LogWarning("No token for push messages: " + problem);
        StartRoutine(FetchNativeToken(tokenAttempts));
    }
}

// Asks the device itself for a token, after the service could not get one.
Routine CloudAnalyticManager::FetchNativeToken(int maxRetries) {
    for (int attempt = 1; attempt <= maxRetries; ++attempt) {
        LoggerHelper::Log(Format("Asking the device for a token, attempt {0}", attempt));
        co_await Seconds(float(attempt) * 2);
        const Task<std::string> request = Platform().push.FetchToken();
        const double deadline = Time().RealNow() + 10;
        while (!request.IsDone() && Time().RealNow() < deadline) co_await NextFrame();
        std::string token, problem = "no answer";
        try {
            if (request.IsDone()) token = request.Result();
        } catch (const std::exception& error) {
            problem = error.what();
        }
        if (!token.empty()) {
            OnTokenReceived(token);
            co_return;
        }
        LoggerHelper::LogWarning(Format("Attempt {0} failed and will be repeated: {1}", attempt, problem));
        co_await Seconds(float(attempt) * 2);
    }
    LoggerHelper::LogError("No token for push messages after all attempts");
}

void CloudAnalyticManager::OnTokenReceived(const std::string& token) {
    LoggerHelper::Log("A token for push messages arrived");
    SendAndroidUninstallToken(token);
}

void CloudAnalyticManager::SendAndroidUninstallToken(const std::string& token) {
    if (token.empty()) return;
    AF_EventsHandler::Service().Report("uninstall_token", {{"token", token}});
    LoggerHelper::Log("The token was handed to the attribution service");
}

void CloudAnalyticManager::OnDestroy() {
    if (Instance() != this || !_subscribedToCloudMessaging) return;
    Platform().push.OnToken.RemoveAll(*this);
    Platform().push.OnMessage.RemoveAll(*this);
}

}  // namespace game
