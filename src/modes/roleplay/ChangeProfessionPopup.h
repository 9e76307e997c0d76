#pragma once

#include <functional>

#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game {

// Offers the player of the role-play city another profession, at the place where he needs it.
class ChangeProfessionPopup : public Component {
public:
    static ChangeProfessionPopup* Instance() { return instance->Get(); }

    virtual void Show(int roleType, std::function<void()> onConfirmed) = 0;
    virtual void Hide() = 0;

protected:
    static inline Static<Ref<ChangeProfessionPopup>> instance;
};

}  // namespace game
