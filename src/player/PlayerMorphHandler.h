#pragma once

#include "core/Singleton.h"

namespace game {

enum class MorphType { Default, Omni, Godzilla, TheRam, HuggyWuggy };

// Turns the player into a monster and back.
class PlayerMorphHandler : public NewestSingleton<PlayerMorphHandler> {
public:
    MorphType CurrentMorphType = MorphType::Default;
    bool IsMorphed() const { return CurrentMorphType != MorphType::Default; }
    void TransformToDefault() { CurrentMorphType = MorphType::Default; }
};

}  // namespace game
