/*
 * Drops the announced thing on the map when its countdown ends, only when playing alone.
 * OnEventCompleted leads to ShowGift, which makes an airdrop and gives it the id. On landing the
 * airdrop leaves a spawner behind and raises OnItemLanded, which removes the gift object.
 */
#include "economy/events/announcement/AnnouncementGift_Map.h"

#include "core/GameStatus.h"
#include "economy/events/announcement/ItemAnnouncementEventHandler.h"
#include "economy/events/announcement/ItemAnnouncementMenuPreview.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Resources.h"
#include "scene/DefaultObjectSpawner.h"

namespace game::Logic::AnnouncementEvent {

using UI::ItemAnnouncementMenuPreview;

void ItemAirdrop::OnLanded() {
    // The spawner needs an object of its own, because the airdrop destroys itself at the end of
    // this method.
    GameObject& place = GameObject::Create("AnnouncedThing");
    place.GetTransform().SetPosition(transform.Position());
    place.AddComponent<DefaultObjectSpawner>([this](DefaultObjectSpawner& spawner) {
        spawner._spawnByName = true;
        spawner._objectName = _gameObjectId;
    });
    OnItemLanded->Raise();
    Remove();
}

void AnnouncementGift_Map::OnEnable() {
    ItemAnnouncementMenuPreview::OnEventCompleted->Add(*this, &AnnouncementGift_Map::ShowGift);
    ItemAirdrop::OnItemLanded->Add(*this, &AnnouncementGift_Map::Remove);
}

void AnnouncementGift_Map::OnDisable() {
    ItemAnnouncementMenuPreview::OnEventCompleted->RemoveAll(*this);
    ItemAirdrop::OnItemLanded->RemoveAll(*this);
}

void AnnouncementGift_Map::Start() {
    // Leaves before the routine starts, as there is nothing to announce online or without the
    // handler.
    if (GameStatus::IsOnline() || !ItemAnnouncementEventHandler::Instance()) return Remove();
    StartRoutine(ShowPreview());
}

// Switches the sign on again after it has hidden itself in its Start.
Routine AnnouncementGift_Map::ShowPreview() {
    while (preview->ActiveSelf()) co_await NextFrame();
    preview->SetActive(true);
}

void AnnouncementGift_Map::ShowGift() {
    const ItemAnnouncementConfig& config = ItemAnnouncementConfig::Instance();
    const auto* announced = config.GetData(config.current);
    // The exchange comes last on purpose: `_spawned` is set only once there is something to drop,
    // and a second event then stops here.
    if (!announced || announced->ObjectsIds.empty() || std::exchange(_spawned, true)) return;
    const GameObject* drop = Resources().Load<GameObject>("Prefabs/Events/ItemAirdrop");
    GameObject& made = Instantiate(*drop, _spawnPoint->Position(), _spawnPoint->Rotation());
    // Just the first id is dropped, even if the announcement lists more. OnLanded reads it later.
    made.GetComponent<ItemAirdrop>()->_gameObjectId = announced->ObjectsIds.front();
    _groundEffects->SetActive(true);
}

void AnnouncementGift_Map::Remove() { Destroy(gameObject); }

}  // namespace game::Logic::AnnouncementEvent
