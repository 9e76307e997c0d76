#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {
class InteractableGravyObject;
}

namespace game::TarnwickOnline {

// The core of the online session. It lives from the first scene to the end of the run.
class NetCore : public FirstSingleton<NetCore> {
public:
    enum class GameStatusType { Offline = 0, Online = 1 };

    // What is being played now.
    static GameStatusType GameType() { return *gameType; }
    static bool IsOnline() { return GameType() == GameStatusType::Online; }
    static void ChangeGameType(GameStatusType type);
    static inline Static<Event<GameStatusType>> OnGameTypeChanged;

    // What the player has spawned in this session, by kind.
    std::vector<Ref<InteractableGravyObject>> SpawnedProps, SpawnedActors, SpawnedVehicles;

    // Leaves the room, if there is one, and opens the main menu.
    void ExitOnlineSessionToMainMenu();

    void AwakeSingleton() override;

private:
    static inline Static<GameStatusType> gameType{GameStatusType::Offline};
};

}  // namespace game::TarnwickOnline
