#include "actors/ActorsController.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "engine/base/World.h"
#include "online/session/NetPlayer.h"

namespace game {

namespace {

template <class T> void AddOnce(std::vector<Ref<T>>& list, T& item) {
    if (std::find(list.begin(), list.end(), &item) == list.end()) list.push_back(item);
}

template <class T> void RemoveFirst(std::vector<Ref<T>>& list, const T* item) {
    if (auto found = std::find(list.begin(), list.end(), item); found != list.end()) list.erase(found);
}

}  // namespace

void ActorsController::Start() {
    StartRoutine(TryToChangeTargetForEnemies());
    StartRoutine(CheckPlayer());
}

void ActorsController::OnDestroy() {
    if (instance->Get() == this) instance = Ref<ActorsController>();
}

void ActorsController::AddPlayer(NetPlayer& player) { AddOnce(NetPlayers, player); }
void ActorsController::RemovePlayer(NetPlayer& player) { RemoveFirst(NetPlayers, &player); }
void ActorsController::AddEnemy(CombatActorBase& actor) { AddOnce(EnemyActors, actor); }
void ActorsController::RemoveEnemy(CombatActorBase& actor) { RemoveFirst(EnemyActors, &actor); }

bool ActorsController::IsSomeActorActive() const {
    return std::any_of(CombatActors.begin(), CombatActors.end(),
                       [](const auto& actor) { return actor && actor->isActive; });
}

Routine ActorsController::TryToChangeTargetForEnemies() {
    for (;;) {
        const auto actors = CombatActors;  // a copy, since choosing a target may wake or kill others
        for (const auto& actor : actors)
            if (actor) actor->TryToChangeTarget();
        co_await RealSeconds(1);
    }
}

Routine ActorsController::CheckPlayer() {
    for (;;) {
        co_await RealSeconds(10);
        RemoveFirst<NetPlayer>(NetPlayers, nullptr);
    }
}

}  // namespace game
