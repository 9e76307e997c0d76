#pragma once

#include "core/ReusedObjects.h"
#include "engine/base/Transform.h"

namespace game::TarnwickOnline {

// Fills a list with copies of one item. The component that shows the list keeps one of these.
class UIListHandler {
public:
    bool PoolList = true;    // the items serve again and again; else each call makes a new one
    size_t PoolCount = 10;   // of those that serve again
    Ref<GameObject> Prefab;  // the item, itself never shown
    Ref<Transform> Panel;    // parent of the items

    void Initialize();
    bool IsInitialize() const { return items.Count() > 0; }
    // An item that is shown from now on.
    GameObject& Instantiate();
    template <class T> T& InstatiateAndGet() { return *Instantiate().template GetComponent<T>(); }
    void Clear() { items.Clear(); }
    size_t Count() const { return items.Count(); }

private:
    ReusedObjects items;
};

}  // namespace game::TarnwickOnline
