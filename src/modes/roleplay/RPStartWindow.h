#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game {

// Where a player of the role-play city chooses who he is.
class RPStartWindow : public Component {
public:
    static RPStartWindow* Instance() { return instance->Get(); }

    bool isRoleChanging = false;  // he plays already and thinks about another role
    void CancelRoleChanging() { isRoleChanging = false; }

    void Wake() override { instance = Ref<RPStartWindow>(this); }

private:
    static inline Static<Ref<RPStartWindow>> instance;
};

}  // namespace game
