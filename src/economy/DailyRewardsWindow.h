#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {

// The ladder of rewards, one for each day on which the player comes back.
class DailyRewardsWindow : public Component {
public:
    static inline Static<Event<>> OnWindowClosed;

    void Show() { gameObject.SetActive(true); }
    void Hide() {
        gameObject.SetActive(false);
        OnWindowClosed->Raise();
    }
};

}  // namespace game
