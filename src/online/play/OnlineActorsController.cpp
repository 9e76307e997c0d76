#include "online/play/OnlineActorsController.h"

#include <algorithm>

#include "core/PlayLayer.h"
#include "engine/base/Coroutine.h"
#include "online/play/OnlineCombatActorBase.h"
#include "online/session/NetPlayer.h"

namespace game::TarnwickOnline {

namespace {

template <class T> void AddOnce(std::vector<Ref<T>>& list, T& entry) {
    if (!std::ranges::count(list, Ref<T>(entry))) list.emplace_back(entry);
}

// Removes only one destroyed entry at each call.
template <class T> void DropDestroyed(std::vector<Ref<T>>& list) {
    const auto gone = std::ranges::find_if(list, [](const Ref<T>& each) { return !each; });
    if (gone != list.end()) list.erase(gone);
}

}  // namespace

void ActorsController::AddEnemy(CombatActorBase& actor) { AddOnce(EnemyActors, actor); }
void ActorsController::RemoveEnemy(CombatActorBase& actor) { std::erase(EnemyActors, Ref<CombatActorBase>(actor)); }
void ActorsController::AddPlayer(NetPlayer& player) { AddOnce(NetPlayers, player); }
void ActorsController::RemovePlayer(NetPlayer& player) { std::erase(NetPlayers, Ref<NetPlayer>(player)); }

bool ActorsController::IsSomeActorActive() const {
    return std::ranges::any_of(combatActors, [](const auto& actor) { return actor && actor->IsActive; });
}

void ActorsController::Start() {
    StartRoutine(Retarget());
    StartRoutine(CleanUp());
}

Routine ActorsController::Retarget() {
    while (true) {
        for (const Ref<CombatActorBase>& actor : std::vector(combatActors))
            if (actor && actor->IsActive) actor->TryToChangeTarget();
        co_await RealSeconds(1);
    }
}

Routine ActorsController::CleanUp() {
    while (true) {
        co_await RealSeconds(10);
        DropDestroyed(EnemyActors);
        DropDestroyed(NetPlayers);
    }
}

static const PlayLayer actors(405, "Simple Actors", [](Scene&) {
    GameObject::Create("ActorsController_Online").AddComponent<ActorsController>();
});

}  // namespace game::TarnwickOnline
