/*
 * Plays sprites in a loop on an image, a sprite renderer or both, and gives a renderer one random
 * material at the start.
 */
#include "core/scene/GifSequence.h"

#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"

namespace game {

Routine GifSequence::Play() {
    while (!sprites.empty()) {
        if (_paused) {
            co_await NextFrame();
            continue;
        }
        // The remainder wraps the index, so 8 sprites repeat from the first after the eighth.
        const SpriteRef& frame = sprites[i++ % sprites.size()];
        if (image) image->sprite = frame;
        if (spriteRenderer) spriteRenderer->sprite = frame;
        // A full round lasts animationTime: 2 seconds with 8 sprites give 0.25 each.
        co_await Seconds(animationTime / float(sprites.size()));
    }
}

void MaterialRandomizer::Start() {
    Renderer* renderer = GetComponent<Renderer>();
    if (!renderer || materials.empty()) return;
    const MaterialRef& chosen = Random().Pick(materials);
    if (renderer->materials.empty())
        renderer->materials.push_back(chosen);
    else
        renderer->materials[0] = chosen;
}

}  // namespace game
