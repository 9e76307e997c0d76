#pragma once

#include <stdexcept>

#include "catalogue/GameObjectManager.h"
#include "engine/nav/NavMesh.h"
#include "game/actors/ActorWorld.h"
#include "game/online/OnlineWorld.h"
#include "online/lobby/GameMode.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "support/TestRoom.h"

namespace game {

// Players of one room on level ground, in which all tools and actors are allowed.
class ActorRoom : public TestRoom {
public:
    explicit ActorRoom(int players, room_server::Settings settings = {}) : TestRoom(players, std::move(settings)) {
        for (int player = 0; player < players; ++player) Furnish(player);
        Join();
    }
    void Furnish(int player) {
        auto as = As(player);
        PlayOnline();
        TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::KelvaryMod;
        Navigation().BuildNow();
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        GameObject::Create("ActorsController").AddComponent<ActorsController>().enemiesTypes = EnemiesTypes::Standard();
    }
    // Spawns an actor. Returns the view of its shell.
    int Spawn(int player, GameObjectType type, Vector3 position) {
        auto as = As(player);
        auto* shell =
            GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, position, {}, false, false, "");
        if (!shell) throw std::runtime_error("the player is in no room");
        const int view = ViewOf(shell->gameObject)->Id();
        RunSeconds(1.5);
        return view;
    }
    CombatActorBase* Actor(int player, int view) {
        auto as = As(player);
        NetworkView* shell = Realtime().FindView(view);
        return shell ? shell->GetComponentInChildren<CombatActorBase>() : nullptr;
    }
};

}  // namespace game
