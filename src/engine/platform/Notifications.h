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
    int id = 0;  // set when it is scheduled
    std::string channel, title, text;
    DateTime when;  // local time
};

// Reminders that the device shows later, also when the game is closed. The stand-in keeps them and shows none.
class Notifications {
public:
    void Register(NotificationChannel channel) { channels.push_back(std::move(channel)); }
    int Schedule(Notification notification);  // answers its id

    const std::vector<NotificationChannel>& Channels() const { return channels; }
    const std::vector<Notification>& Scheduled() const { return scheduled; }
    // The one whose tap started the game.
    std::optional<Notification> launchedBy;

private:
    std::vector<NotificationChannel> channels;
    std::vector<Notification> scheduled;
};

struct PushMessage {
    std::string title, text;
};

// Messages that the maker sends to devices. Without a token in the settings this device has none.
class PushMessages {
public:
    Event<std::string> OnToken;
    Event<PushMessage> OnMessage;

    std::string status = "Available";  // of the service on this device; anything else means that it cannot be used
    std::string token;

    Task<std::string> FetchToken();  // throws std::runtime_error without one
};

}  // namespace engine
