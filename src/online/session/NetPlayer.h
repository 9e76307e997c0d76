#pragma once

#include "actors/IActorTarget.h"
#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "modes/arena/TeamsManager.h"
#include "online/session/bl_PlayerHealthManagerBase.h"

namespace game {

// A player's avatar in a room, the own one or that of another player.
class NetPlayer : public Component, public IActorTarget {
public:
    static NetPlayer* Instance() { return instance->Get(); }  // the own one

    Ref<TarnwickOnline::bl_PlayerHealthManagerBase> Health;
    TeamsManager::TeamType Team = TeamsManager::TeamType::None;

    Transform& TargetTransform() override { return transform; }
    float Size() const override { return 1.5f; }

protected:
    static inline Static<Ref<NetPlayer>> instance;
};

}  // namespace game
