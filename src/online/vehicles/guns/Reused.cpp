#include "online/vehicles/guns/Reused.h"

#include <unordered_map>

#include "core/ReusedObjects.h"
#include "engine/base/Static.h"

namespace game::DraxumCOnline::Orvennic {

namespace {

struct Store {
    Ref<GameObject> place;  // parent of all copies; it ends with its scene, and they with it
    std::unordered_map<Ref<const GameObject>, ReusedObjects> kinds;
};

}  // namespace

GameObject& TakeReused(const GameObject& original) {
    static const Static<Store> store;
    constexpr size_t most = 400;  // copies of one template
    if (!store->place) *store = {Ref<GameObject>(GameObject::Create("Shots")), {}};
    return store->kinds.try_emplace(Ref<const GameObject>(original), most)
        .first->second.Take(original, store->place->GetTransform());
}

}  // namespace game::DraxumCOnline::Orvennic
