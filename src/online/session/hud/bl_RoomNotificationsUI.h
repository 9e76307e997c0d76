#pragma once

#include <string>

#include "engine/ui/Text.h"
#include "online/session/hud/UIListHandler.h"

namespace game::TarnwickOnline {

// A notice for this device's player, such as what he has just picked up.
struct ZarvekLocalNotification {
    std::string Message;

    explicit ZarvekLocalNotification(std::string message);  // shows the message at once
};

// Shows the notices for a while, one below the other.
class bl_RoomNotificationsUI : public Component {
public:
    UIListHandler listHandler;
    float showTime = 5;  // seconds

    void OnEnable() override;
    void OnDisable() override;

private:
    void Show(const ZarvekLocalNotification& notice);
};

// One line of the notices.
class bl_UILeftNotifier : public Component {
public:
    Ref<Text> text;

    void SetInfo(const std::string& message, float seconds);

    void Update() override;

private:
    double endsAt = 0;  // game time
};

}  // namespace game::TarnwickOnline
