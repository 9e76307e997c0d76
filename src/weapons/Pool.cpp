#include "weapons/Pool.h"

#include <algorithm>
#include <stdexcept>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "engine/physics/Collider.h"
#include "weapons/IPoolObject.h"

namespace game {

void Pool::Wake() {
    if (autoFillUp) FillUp();
}

GameObject& Pool::AddToPool(int) {
    if (!orig || capacity < 1) throw std::runtime_error("the pool " + Name() + " can make no copies");
    if (!actor) actor = GetComponentInParent<CombatActorBase>(true);
    if (passesOwner && ignoreCollisionWith.empty()) {
        const auto* fighter = GetComponentInParent<CombatActorHealth>(true);  // may be a child of the whole map
        const Transform& owner = fighter ? fighter->transform : transform.Root();
        for (Collider* part : owner.GetComponentsInChildren<Collider>(true)) ignoreCollisionWith.emplace_back(part);
    }
    for (int i = 0; i < capacity; ++i) {
        GameObject& copy = Instantiate(*orig, &transform);
        objects.push_back(copy);
        if (auto* pooled = copy.GetComponent<IPoolObject>()) pooled->SetPool(*this, ignoreCollisionWith);
        copy.SetActive(false);
    }
    return *objects.front();
}

GameObject& Pool::GetFromPool() {
    for (auto* list : {&objects, &out}) std::erase_if(*list, [](const Ref<GameObject>& object) { return !object; });
    if (objects.empty() && out.size() >= most) BackToPool(*out.front());
    GameObject& object = objects.empty() ? AddToPool(1) : *objects.front();
    objects.erase(objects.begin());
    out.emplace_back(object);
    // Not earlier: the first copies are made before the actor knows how strong the player wants it to be, and it may
    // change sides later.
    if (layer >= 0) object.SetLayer(layer);
    if (auto* pooled = actor ? object.GetComponent<IPoolObject>() : nullptr)
        pooled->SetDamage(actor->damage, &actor->transform);
    return object;
}

void Pool::BackToPool(GameObject& object) {
    std::erase(out, Ref<GameObject>(object));
    if (std::find(objects.begin(), objects.end(), Ref<GameObject>(object)) == objects.end()) objects.push_back(object);
    object.GetTransform().SetParent(&transform);
    object.SetActive(false);
}

}  // namespace game
