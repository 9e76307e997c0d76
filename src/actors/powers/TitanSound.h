#pragma once

#include "engine/base/Component.h"

namespace game {

class CombatActorBase;

// The hum of a giant, on the object with the sound. It is heard while the giant has a target.
class TitanSound : public Component {
public:
    void Start() override;
    void Update() override;

private:
    Ref<CombatActorBase> actor;
    Ref<AudioSource> audioSource;
};

}  // namespace game
