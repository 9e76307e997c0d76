#include "modes/MissionsController.h"

#include <algorithm>

#include "core/LoggerHelper.h"
#include "engine/data/Resources.h"
#include "engine/physics/Collider.h"
#include "online/play/OnlineCombatActorBase.h"
#include "online/space/MissionsInterface.h"

namespace game::TarnwickOnline {

bool MissionsController::Enemy::IsDown() const { return !actor || actor->dead; }

const MissionsController::MissionPreset* MissionsController::Next() const {
    return Is(Phase::Done) || _missions.empty() ? nullptr : &_missions[size_t(Mission())];
}

// --- On the device that decides ---

void MissionsController::OnAreaReached() {
    if (Is(Phase::OnTheWay)) Enter(Phase::Fight);
}

void MissionsController::Decide() {
    if (Is(Phase::OnTheWay) && !Next()) return Enter(Phase::Done);
    if (!Is(Phase::Fight) || !fights || shown != mission) return;
    for (const Enemy& enemy : enemies)
        if (enemy.IsDown() && fallen.Of(enemy.view) == 0) fallen.Add(enemy.view);
    if (EnemiesLeft() > 0) return;
    LoggerHelper::Log("Mission " + std::to_string(mission) + " complete");
    fallen.Clear();
    mission += 1;
    constexpr double pause = 30;  // seconds
    Mission() > 0 ? Enter(Phase::OnTheWay) : Enter(Phase::Done, pause);
}

// --- On all devices ---

// The next fight may have begun before this device heard that the last one had ended.
void MissionsController::OnCounted() { shown == mission ? ShowOnScreen() : OnPhase(); }

void MissionsController::OnPhase() {
    shown = mission;
    const bool wasFought = std::exchange(fights, false);
    enemies.clear();
    if (area) Destroy(area->gameObject);
    if (Is(Phase::Fight) && mission >= int(_missions.size())) ReplaceEnemies();
    const MissionPreset* now = Next();
    // The dead of a fight lie where they fell until the next one begins.
    for (const MissionPreset& each : _missions)
        if (each.PartObject && Is(Phase::Fight)) each.PartObject->SetActive(&each == now);
    if (now) Is(Phase::Fight) ? BeginFight(*now) : ShowWay(*now);
    if (!now) LoggerHelper::Log("Missions ends");
    ShowOnScreen();
    const auto screen = MissionsInterface::Instance();
    if (screen && now) screen->HideCompleteWindow();
    if (!screen || (!wasFought && !fights)) return;
    now ? screen->ShowMissionStatus(fights) : screen->ShowCompleteWindow();
}

// The enemies of the last time are dead. The new ones get other view ids, as the room tells players who join later what
// has become of the old ones.
void MissionsController::ReplaceEnemies() {
    constexpr int most = 20, missions = 4000;  // enemies of a mission, and missions until the ids begin anew
    MissionPreset& again = _missions[size_t(Mission())];
    if (!again.AddEnemies) return;
    if (again.PartObject) Destroy(again.PartObject);
    again.PartObject = again.AddEnemies();
    int view = FixedView::LaterEnemies + mission % missions * most;
    for (NetworkView* each : again.PartObject->GetComponentsInChildren<NetworkView>(true)) each->SetId(view++);
}

void MissionsController::ShowWay(const MissionPreset& next) {
    const GameObject* original = Resources().Load<GameObject>("Prefabs/Missions/MissionTargetArea");
    if (!original || !next.AreaPoint) return;
    area = Instantiate(*original, next.AreaPoint->Position(), Quaternion::Identity).GetComponent<MissionTargetArea>();
    LoggerHelper::Log("Mission area spawned");
}

void MissionsController::BeginFight(const MissionPreset& fought) {
    LoggerHelper::Log("Mission " + std::to_string(mission) + " started");
    fights = true;
    if (!fought.PartObject) return;
    for (CombatActorBase* actor : fought.PartObject->GetComponentsInChildren<CombatActorBase>(true)) {
        const NetworkView* view = ViewOf(actor->gameObject);
        if (!view) continue;
        enemies.push_back({view->Id(), Ref<CombatActorBase>(actor)});
        // For players who join later: enemies that have fallen already are not there.
        if (fallen.Of(view->Id()) > 0)
            DestroyNow(actor->gameObject);
        else if (!actor->InsidePlanet())
            actor->Activate();
    }
}

int MissionsController::EnemiesLeft() const {
    return int(std::ranges::count_if(enemies, [](const Enemy& enemy) { return !enemy.IsDown(); }));
}

void MissionsController::ShowOnScreen() const {
    const auto screen = MissionsInterface::Instance();
    if (!screen) return;
    const MissionPreset* now = Next();
    screen->SetMissionDescription(!now ? "" : fights ? now->Description : "Go to mission start area");
    screen->PointTo(now && !fights && now->AreaPoint ? std::optional(now->AreaPoint->Position()) : std::nullopt);
    screen->ShowLeftCountHolder(fights);
    screen->SetLeftCount(EnemiesAtAll() - EnemiesLeft(), EnemiesAtAll());
}

// --- The start area ---

// Called again and again, as the host may have left just when the ship came.
void MissionTargetArea::OnTriggerStay(Collider& other) {
    const auto missions = MissionsController::Instance();
    if (missions && other.Tag() == "Ship") missions->OnAreaReached();
}

}  // namespace game::TarnwickOnline
