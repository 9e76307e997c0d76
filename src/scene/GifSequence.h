#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Image.h"

namespace game {

// Plays pictures one after the other.
class GifSequence : public Component {
public:
    std::vector<SpriteRef> sprites;
    Ref<Image> image;                    // on the canvas
    Ref<SpriteRenderer> spriteRenderer;  // in the world
    float animationTime = 1;             // seconds for all of them

    void Pause() { _paused = true; }
    void Unpause() { _paused = false; }

    void OnEnable() override { StartRoutine(Play()); }

private:
    Routine Play();
    bool _paused = false;
    size_t next = 0;
};

}  // namespace game
