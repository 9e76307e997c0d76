#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {
class InteractableGravyObject;
}

namespace game::TarnwickOnline {

// The core of the online session. It lives from the first scene to the end of the run.
class NetCore : public Component {
public:
    enum class GameStatusType { Offline = 0, Online = 1 };

    // The first one counts; later ones remove their objects.
    static NetCore* Instance() { return instance->Get(); }

    // What is being played now.
    static GameStatusType GameType() { return *gameType; }
    static bool IsOnline() { return GameType() == GameStatusType::Online; }
    static void ChangeGameType(GameStatusType type);
    static inline Static<Event<GameStatusType>> OnGameTypeChanged;

    // What the player has spawned in this session, by kind.
    std::vector<Ref<InteractableGravyObject>> SpawnedProps, SpawnedActors, SpawnedVehicles;

    // Leaves the room, if there is one, and opens the main menu.
    void ExitOnlineSessionToMainMenu();

    void Wake() override;

private:
    static inline Static<Ref<NetCore>> instance;
    static inline Static<GameStatusType> gameType{GameStatusType::Offline};
};

}  // namespace game::TarnwickOnline
