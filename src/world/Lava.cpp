#include "world/Lava.h"

#include <algorithm>

#include "core/Authority.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/render/ParticleSystem.h"

namespace game {

namespace {

// Gives all meshes of the tree burning copies of their materials, and returns these.
std::vector<MaterialRef> SetOnFire(const GameObject& object, const Material& burning) {
    std::vector<MaterialRef> copies;
    for (Renderer* renderer : object.GetComponentsInChildren<Renderer>(true)) {
        if (dynamic_cast<ParticleSystem*>(renderer)) continue;
        for (MaterialRef& material : renderer->materials) {
            auto copy = std::make_shared<Material>(burning);
            if (material) {
                copy->texture = material->texture;
                copy->color = material->color;
            }
            material = copy;
            copies.push_back(std::move(copy));
        }
    }
    return copies;
}

}  // namespace

void Lava::GoUp() {
    rise.Kill();
    rise =
        Tweens::Move(transform, transform.Position().WithY(lastTarget.y + 1), 2).Ease(Ease::Linear).OnComplete([this] {
            lastTarget = transform.Position();
        });
}

Routine Lava::DelayDestroy(Ref<GameObject> object) {
    co_await Seconds(0.5f);
    if (!object) co_return;
    const auto materials = SetOnFire(*object, burnMaterial ? *burnMaterial : Material("Burning"));
    for (float t = 0; t < 1;) {
        t = dissolveTime > 0 ? std::min(1.0f, t + Time().Delta() / dissolveTime) : 1;
        for (const MaterialRef& material : materials) material->dissolve = t;
        co_await NextFrame();
        if (!object) co_return;
    }
    Remove(*object);
}

}  // namespace game
