#include "scene/GifSequence.h"

#include "engine/base/Coroutine.h"

namespace game {

Routine GifSequence::Play() {
    while (!sprites.empty()) {
        if (_paused) {
            co_await NextFrame();
            continue;
        }
        const SpriteRef& frame = sprites[next++ % sprites.size()];
        if (image) image->sprite = frame;
        if (spriteRenderer) spriteRenderer->sprite = frame;
        co_await Seconds(animationTime / float(sprites.size()));
    }
}

}  // namespace game
