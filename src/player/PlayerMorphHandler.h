#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game {

enum class MorphType { Default, Omni, Godzilla, TheRam, HuggyWuggy };

// Turns the player into a monster and back.
class PlayerMorphHandler : public Component {
public:
    static PlayerMorphHandler* Instance() { return instance->Get(); }

    MorphType CurrentMorphType = MorphType::Default;
    bool IsMorphed() const { return CurrentMorphType != MorphType::Default; }
    void TransformToDefault() { CurrentMorphType = MorphType::Default; }

    void Wake() override { instance = Ref<PlayerMorphHandler>(this); }

private:
    static inline Static<Ref<PlayerMorphHandler>> instance;
};

}  // namespace game
