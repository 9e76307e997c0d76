#pragma once

#include "engine/base/Component.h"

namespace game {

class CombatActorBase;

// A sound that is heard only while its actor is active.
class ActorActiveSound : public Component {
public:
    Ref<CombatActorBase> _actor;  // if not set: the one on the same object
    Ref<AudioSource> _activeSound;

    void Start() override;
    void Update() override;
};

}  // namespace game
