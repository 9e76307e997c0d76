#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/DateTime.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"

namespace engine {

struct NotificationChannel {
    std::string id, name, description;
    int importance = 3;  // 0 to 4
};

struct Notification {
    int id = 0;  // set by Schedule
    std::string channel, title, text;
    DateTime when;  // local time
};

// Reminders that a phone would show later, even while the game is closed. This replacement keeps them and shows none.
class Notifications {
public:
    void Register(NotificationChannel channel) { channels.push_back(std::move(channel)); }
    int Schedule(Notification notification);  // returns its id

    const std::vector<NotificationChannel>& Channels() const { return channels; }
    const std::vector<Notification>& Scheduled() const { return scheduled; }
    // The notification that the player tapped to start the game, if any.
    std::optional<Notification> launchedBy;

private:
    std::vector<NotificationChannel> channels;
    std::vector<Notification> scheduled;
};

struct PushMessage {
    std::string title, text;
};

// Messages that the maker of the game sends to phones. A device only gets them if the settings contain a token.
class PushMessages {
public:
    Event<std::string> OnToken;
    Event<PushMessage> OnMessage;

    // State of the service on this device. If it is anything else, the service can't be used.
    std::string status = "Available";
    std::string token;

    Task<std::string> FetchToken();  // throws std::runtime_error if there is no token
};

}  // namespace engine
