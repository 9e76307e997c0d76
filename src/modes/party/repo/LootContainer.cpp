#include "modes/party/repo/LootContainer.h"

#include <algorithm>
#include <set>

#include "engine/base/World.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsWorld.h"

namespace game::Logic::RepoMazeMod {

IMazeItem* MazeItemOf(const Component& thing) { return thing.GetComponentInParent<IMazeItem>(); }

void LootContainer::OnTriggerEnter(Collider& other) {
    if (other.IsTrigger()) return;
    if (IMazeItem* item = MazeItemOf(other); item && item->GameObject()) AddMazeItem(*item);
}

void LootContainer::OnTriggerExit(Collider& other) {
    if (other.IsTrigger()) return;
    if (IMazeItem* item = MazeItemOf(other)) RemoveMazeItem(*item);
}

void LootContainer::AddMazeItem(IMazeItem& item) {
    if (std::ranges::find(Items, &item, &Ref<IMazeItem>::Get) != Items.end()) return;
    Items.emplace_back(&item);
    item.SetInContainer(true);
    OnItemsChanged();
}

void LootContainer::RemoveMazeItem(IMazeItem& item) {
    const auto listed = std::ranges::find(Items, &item, &Ref<IMazeItem>::Get);
    if (listed == Items.end()) return;
    Items.erase(listed);
    item.SetInContainer(false);
    OnItemsChanged();
}

void LootContainer::ClearItems() {
    Items.clear();
    OnItemsChanged();
}

void LootContainer::RemoveAllItems() {
    for (size_t i = Items.size(); i-- > 0;)
        if (Items[i]) Items[i]->RemoveInstant();
    ClearItems();
}

void LootContainer::Update() {
    if (Time().RealNow() <= _lastCheckTime + _checkInterval) return;
    CheckStoredItems();
    _lastCheckTime = Time().RealNow();
}

void LootContainer::CheckStoredItems() {
    if (Items.empty()) return;
    std::set<IMazeItem*> inside;
    const Transform& box = _boxCollider->transform;
    for (const Collider* collider :
         Physics().OverlapBox(box.TransformPoint(_boxCollider->Center()), _boxCollider->Size() / 2, box.Rotation()))
        inside.insert(MazeItemOf(*collider));
    const auto listed = Items;
    for (const auto& item : listed)
        if (item && !inside.contains(item.Get())) RemoveMazeItem(*item);
    if (std::erase_if(Items, [](const auto& item) { return !item; }) > 0) OnItemsChanged();
}

}  // namespace game::Logic::RepoMazeMod
