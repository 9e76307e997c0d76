#include "engine/render/Environment.h"

#include "engine/base/World.h"

namespace engine {

Environment& Environment::Current() {
    Scene& active = GetScenes().Active();
    Environment* best = nullptr;
    for (Environment* environment : All()) {
        if (!environment->IsActiveAndEnabled()) continue;
        auto rank = [&](Environment* e) { return std::pair(&e->gameObject.GetScene() != &active, e->Id()); };
        if (!best || rank(environment) < rank(best)) best = environment;
    }
    return best ? *best : GameObject::Create("Environment").AddComponent<Environment>();
}

}  // namespace engine
