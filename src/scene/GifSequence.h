#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Image.h"

namespace game {

// Shows pictures one after the other, over and over.
class GifSequence : public Component {
public:
    std::vector<SpriteRef> sprites;
    Ref<Image> image;                    // used on a canvas
    Ref<SpriteRenderer> spriteRenderer;  // used in the world
    float animationTime = 1;             // seconds for all pictures together

    void Pause() { _paused = true; }
    void Unpause() { _paused = false; }

    void OnEnable() override { StartRoutine(Play()); }

private:
    Routine Play();
    bool _paused = false;
    size_t next = 0;
};

}  // namespace game
