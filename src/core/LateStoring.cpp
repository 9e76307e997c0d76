#include "core/LateStoring.h"

#include "engine/base/World.h"

namespace game {

static constexpr double triedEvery = 5;  // real seconds

void LateStoring::Add(std::function<bool()> store) {
    LateStoring* late = Instance();
    if (!late) {
        GameObject& object = GameObject::Create("LateStoring");
        object.KeepAcrossScenes();
        late = &object.AddComponent<LateStoring>();
    }
    if (late->waiting.empty()) late->nextTry = Time().RealNow() + triedEvery;
    late->waiting.push_back(std::move(store));
}

void LateStoring::Update() {
    if (waiting.empty() || Time().RealNow() < nextTry) return;
    nextTry = Time().RealNow() + triedEvery;
    TryAll();
}

void LateStoring::TryAll() {
    std::erase_if(waiting, [](const auto& store) { return store(); });
}

}  // namespace game
