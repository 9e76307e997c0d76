#pragma once

#include "core/ReusedObjects.h"
#include "engine/base/Transform.h"

namespace game::TarnwickOnline {

// Fills a list with copies of one item. The component that shows the list keeps one of these.
class UIListHandler {
public:
    bool PoolList = true;    // items are reused; otherwise each call makes a new one
    size_t PoolCount = 10;   // number of items that are reused
    Ref<GameObject> Prefab;  // template of the items, never shown itself
    Ref<Transform> Panel;    // parent of the items

    void Initialize();
    bool IsInitialize() const { return items.Count() > 0; }
    // Returns an item, which is shown from now on.
    GameObject& Instantiate();
    template <class T> T& InstatiateAndGet() { return *Instantiate().template GetComponent<T>(); }
    void Clear() { items.Clear(); }
    size_t Count() const { return items.Count(); }

private:
    ReusedObjects items;
};

}  // namespace game::TarnwickOnline
