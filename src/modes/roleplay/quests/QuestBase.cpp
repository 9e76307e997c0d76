/*
 * Takes a quest from its start to its removal. StartQuest stores the data and lets the subclass
 * fill the list of objectives, and each call of CheckObjectives tests the current one and moves on
 * when it is reached. After the last one the quest is complete. Success and failure both pass
 * through QuestFinish, which tells the manager, takes back a special weapon and has the object
 * removed later.
 */
#include "modes/roleplay/quests/QuestBase.h"

#include <algorithm>

#include "engine/base/RandomSource.h"
#include "engine/nav/NavMesh.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/quests/QuestManager.h"
#include "online/play/Map.h"
#include "online/play/SpawnArea.h"

namespace game {

MethodTable QuestBase::Methods() {
    // Keeps the inherited methods and adds the one that StartQuest calls on all devices.
    return NetworkComponent::Methods().With({{"SetPosition", &QuestBase::SetPosition, Caller::Creator}});
}

int QuestBase::GetReward() const {
    const QuestManager* manager = QuestManager::Instance();
    return manager ? manager->CurrentReward() : 0;
}

// --- Stages ---

void QuestBase::StartQuest(const QuestsConfig::QuestData& data) {
    // Has to come first, since the steps below and the subclasses read questData.
    questData = data;
    // The place is drawn once here and sent to the others, because each device would draw a
    // different one.
    if (questData.randomizePosition)
        View().Call(&QuestBase::SetPosition, Target::All.LatestOnly(), GetRandomPointOnMap(5));
    GiveWeapon();
    OnQuestStarted();
    // The list is still empty if the subclass couldn't start the quest.
    if (!objectives.empty()) OnObjectiveChanged(objectives[size_t(currentObjectiveIndex)]);
    // Until this line CheckObjectives does nothing. It also replaces any state set during
    // OnQuestStarted.
    State = QuestState::InProgress;
}

void QuestBase::GiveWeapon() {
    QuestManager* manager = QuestManager::Instance();
    if (manager && questData.useSpecificWeapon)
        manager->StartRoutine(manager->SetQuestWeapon(Ref<QuestBase>(this), true, questData.specificQuestWeapon));
}

void QuestBase::CheckObjectives() {
    if (State != QuestState::InProgress || objectives.empty()) return;
    const QuestObjectiveRef current = objectives[size_t(currentObjectiveIndex)];
    bool reached;
    if (current->subObjectives.empty()) {
        reached = current->TryComplete();
    } else {
        // Tests each part on every call, so the order doesn't matter. Listeners hear of the last
        // part before the quest moves on.
        for (const QuestObjectiveRef& part : current->subObjectives)
            if (part->TryComplete()) OnSubObjectiveCompleted(part);
        reached = std::ranges::all_of(current->subObjectives, &QuestObjective::IsCompleted);
    }
    if (!reached) return;
    // With two objectives the index goes from 0 to 1, which announces the second, and then to 2,
    // which completes the quest. From then on it points past the end of the list, and the state
    // keeps CheckObjectives from using it.
    if (++currentObjectiveIndex == int(objectives.size()))
        CompleteQuest();
    else
        OnObjectiveChanged(objectives[size_t(currentObjectiveIndex)]);
}

void QuestBase::OnObjectiveChanged(const QuestObjectiveRef& objective) {
    if (auto* manager = QuestManager::Instance()) manager->OnObjectiveChanged(*this, objective);
}

// --- Ending the quest ---

void QuestBase::CompleteQuest() {
    // A repeated call ends here, so that the manager isn't told of the same success twice.
    if (State == QuestState::Completed) return;
    QuestFinish(true);
    State = QuestState::Completed;
    OnQuestCompleted();
}

void QuestBase::FailQuest() {
    if (State == QuestState::Failed) return;
    QuestFinish(false);
    OnQuestFailed();
    State = QuestState::Failed;
}

void QuestBase::QuestFinish(bool success) {
    if (auto* manager = QuestManager::Instance()) {
        manager->QuestFinished(success, *this);
        if (questData.useSpecificWeapon)
            manager->StartRoutine(manager->SetQuestWeapon(Ref<QuestBase>(this), false, TarnwickOnline::LootType::None));
    }
    StartRoutine(RemoveLater());
}

Routine QuestBase::RemoveLater() {
    co_await Seconds(15);
    RemoveForAll();
}

Routine QuestBase::FailAtOnce() {
    // Waits until StartQuest has returned. A failure during OnQuestStarted would be overwritten
    // with InProgress.
    co_await NextFrame();
    FailQuest();
}

void QuestBase::RemoveForAll() {
    if (Realtime().InRoom())
        Realtime().DestroyForAll(gameObject);
    else
        Destroy(gameObject);
}

void QuestBase::RemoveWhenOwnerIsGone() {
    const NetworkView* view = ViewOf(gameObject);
    const Room* room = Realtime().CurrentRoom();
    // Leaves the removal to the host, so that one device does it for the room. A quest whose
    // creator is still there stays.
    if (view && room && Realtime().IsHost() && !room->Find(view->Creator())) RemoveForAll();
}

// --- Places ---

Vector3 QuestBase::GetRandomPointOnMap(float maxDistance, std::optional<float> height) {
    constexpr float radius = 200, lowest = -5, highest = 18;  // metres; roofs are higher
    constexpr float fromStart = 30;  // metres to keep away from new players, who could otherwise appear in a fire
    constexpr int tries = 100;
    const auto map = TarnwickOnline::Map::Instance();
    const Vector3 center = map ? map->transform.Position() : Vector3();
    const auto isNearStart = [&](Vector3 place) {
        const TarnwickOnline::SpawnArea* start = map ? map->Spawner.Get() : nullptr;
        // Measures to the nearest point of the area, so a place inside it has distance 0. Without
        // a map or an area no place counts as near.
        return start && Vector3::Distance(start->bounds.ClosestPoint(place), place) < fromStart;
    };
    // Starts with a place on the ground, since a target at zero would count as none.
    Vector3 found = Navigation().Nearest(center, 5).value_or(center);
    const float street = height.value_or(found.y);
    for (int i = 0; i < tries; ++i) {
        // The random point is moved to street level, so that the radius spreads the places over
        // the map and not into the air.
        const Vector3 point = (center + Random().InUnitSphere() * radius).WithY(street);
        const auto ground = Navigation().Nearest(point, maxDistance);
        if (!ground || isNearStart(*ground)) continue;
        found = *ground;
        // A place at height 25 is remembered, but the search goes on; one at height 4 ends it. If
        // no try ends the search, the last place found is returned.
        if (found.y > lowest && found.y < highest) break;
    }
    return found;
}

}  // namespace game
