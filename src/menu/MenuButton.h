#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {

// Leaves a map.
class MenuButton : public Component {
public:
    void Wake() override;

private:
    void Click();
};

namespace Online {

// Leaves a room. While a player of the role-play city changes his role it only ends that.
class MenuButton : public Component {
public:
    static inline Static<Event<>> OnMenuButtonClicked;
    void Wake() override;

private:
    void Click();
};

}  // namespace Online

}  // namespace game
