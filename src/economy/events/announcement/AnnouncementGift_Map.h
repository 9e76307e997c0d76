#pragma once

#include <string>

#include "economy/events/FallingCrate.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game::Logic::AnnouncementEvent {

// A crate that falls from the sky and leaves the announced thing where it lands.
class ItemAirdrop : public FallingCrate {
public:
    static inline Static<Event<>> OnItemLanded;

    std::string _gameObjectId;  // a type of the catalogue

protected:
    void OnLanded() override;
};

// The spot on a map where the announced thing comes down when the announcement is over. Until then a sign counts down
// to it.
class AnnouncementGift_Map : public Component {
public:
    Ref<GameObject> preview;  // the sign
    Ref<Transform> _spawnPoint;
    Ref<GameObject> _groundEffects;

    void ShowGift();
    void Remove();

    void OnEnable() override;
    void Start() override;
    void OnDisable() override;

private:
    Routine ShowPreview();

    bool _spawned = false;
};

}  // namespace game::Logic::AnnouncementEvent
