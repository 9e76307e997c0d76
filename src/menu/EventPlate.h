#pragma once

#include <string>

#include "engine/base/Component.h"

namespace game {

// Announces an event. The plate is hidden once the event is over.
class EventPlate : public Component {
public:
    std::string _eventName;
    void Wake() override;
};

}  // namespace game
