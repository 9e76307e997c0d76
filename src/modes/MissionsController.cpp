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
    const int number = mission;
    return !Is(Phase::Done) && number >= 0 && number < int(_missions.size()) ? &_missions[size_t(number)] : nullptr;
}

// --- On the device that decides ---

void MissionsController::OnAreaReached() {
    if (Is(Phase::OnTheWay)) Enter(Phase::Fight);
}

void MissionsController::Decide() {
    if (Is(Phase::OnTheWay) && !Next()) return Enter(Phase::Done);
    if (!Is(Phase::Fight) || !fights) return;
    for (const Enemy& enemy : enemies)
        if (enemy.IsDown() && fallen.Of(enemy.view) == 0) fallen.Add(enemy.view);
    if (EnemiesLeft() > 0) return;
    LoggerHelper::Log("Mission " + std::to_string(mission) + " complete");
    fallen.Clear();
    mission += 1;
    Enter(Next() ? Phase::OnTheWay : Phase::Done);
}

// --- On all devices ---

void MissionsController::OnPhase() {
    const bool wasFought = std::exchange(fights, false);
    enemies.clear();
    if (area) Destroy(area->gameObject);
    const MissionPreset* now = Next();
    for (const MissionPreset& each : _missions)
        if (each.PartObject) each.PartObject->SetActive(&each == now && Is(Phase::Fight));
    if (now) Is(Phase::Fight) ? BeginFight(*now) : ShowWay(*now);
    if (!now) LoggerHelper::Log("Missions ends");
    ShowOnScreen();
    const auto screen = MissionsInterface::Instance();
    if (!screen || (!wasFought && !fights)) return;
    now ? screen->ShowMissionStatus(fights) : screen->ShowCompleteWindow();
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

void MissionTargetArea::OnTriggerEnter(Collider& other) {
    if (other.Tag() != "Ship") return;
    if (const auto missions = MissionsController::Instance()) missions->OnAreaReached();
    Destroy(gameObject);
}

}  // namespace game::TarnwickOnline
