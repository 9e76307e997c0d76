#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {

// Leaves the map and opens the main menu.
class MenuButton : public Component {
public:
    void Wake() override;

private:
    void Click();
};

namespace Online {

// Leaves the room. While a player of the role-play city is changing his role, it only cancels that.
class MenuButton : public Component {
public:
    static inline Static<Event<>> OnMenuButtonClicked;
    void Wake() override;

private:
    void Click();
};

}  // namespace Online

}  // namespace game
