#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/base/Task.h"
#include "engine/render/SpriteRenderer.h"

namespace game {

// Makes the portrait of a picture monster blink and roar. The frames are drawn in the background when the first monster
// with this portrait is visible, and all others share them.
class MonsterFace : public Component {
public:
    // `picture` shows the face at rest; `seed` and `words` are those of DrawFace.
    static void Add(SpriteRenderer& picture, uint32_t seed, std::string words);

    void OnEnable() override { StartRoutine(ComeAlive()); }

private:
    struct Portrait {
        uint32_t seed;
        std::string words;
        bool isAsked = false;
        std::vector<SpriteRef> frames;  // empty until they are drawn
    };

    Routine ComeAlive();
    static Task<> Draw(std::shared_ptr<Portrait> portrait, SpriteRef rest);

    std::shared_ptr<Portrait> portrait;
};

}  // namespace game
