#include "modes/arena/pvp/PvpArenaUnitsHandler.h"

#include <algorithm>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/SpawnActor.h"
#include "core/LoggerHelper.h"
#include "engine/base/EnumNames.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "modes/arena/pvp/ActorHealthBar.h"
#include "modes/arena/pvp/PvpArenaBoxPanel.h"
#include "modes/arena/pvp/PvpArenaGameUI.h"
#include "modes/arena/pvp/PvpArenaHandler.h"

namespace game {

void PvpArenaUnitsHandler::OnEnable() { CombatActorBase::OnDie->Add(*this, &PvpArenaUnitsHandler::CheckWinConditions); }

void PvpArenaUnitsHandler::OnDisable() { CombatActorBase::OnDie->RemoveAll(*this); }

void PvpArenaUnitsHandler::Start() { ResetCurrentSpot(); }

// Makes units that are still being spawned disappear; they would appear in the next scene.
void PvpArenaUnitsHandler::OnDestroy() {
    ++_playerUnits.removals;
    ++_enemyUnits.removals;
}

// --- Spots ---

void PvpArenaUnitsHandler::SelectNextSpot() {
    if (CurrentPlayerSpot) CurrentPlayerSpot->SetDefaultView();
    CurrentPlayerSpot = {};
    if (!_spawnSpotsHandler) return;
    const auto& spots = _spawnSpotsHandler->ActivePlayerSpots;
    if (++_currentSpotIndex < int(spots.size())) CurrentPlayerSpot = spots[_currentSpotIndex];
    if (CurrentPlayerSpot && _isSelectedView) CurrentPlayerSpot->SetSelectedView();
    if (const auto* screens = PvpArenaGameUI::Instance())
        CurrentPlayerSpot ? screens->PvpArenaStartButton->Hide() : screens->PvpArenaStartButton->Show();
}

void PvpArenaUnitsHandler::SelectAddedSpot() {
    const bool tookAll = !CurrentPlayerSpot && _currentSpotIndex > 0;
    if (!tookAll || _currentSpotIndex >= int(_spawnSpotsHandler->ActivePlayerSpots.size())) return;
    --_currentSpotIndex;
    SelectNextSpot();
}

void PvpArenaUnitsHandler::ResetCurrentSpot() {
    _currentSpotIndex = -1;
    SelectNextSpot();
}

void PvpArenaUnitsHandler::SetSelectedViewCurrentSpot() {
    _isSelectedView = true;
    if (CurrentPlayerSpot) CurrentPlayerSpot->SetSelectedView();
}

void PvpArenaUnitsHandler::SetDeselectedViewCurrentSpot() {
    _isSelectedView = false;
    if (CurrentPlayerSpot) CurrentPlayerSpot->SetDefaultView();
}

// --- Spawning fighters ---

GameObjectType PvpArenaUnitsHandler::GetGameObjectTypeById(const std::string& id) {
    const auto type = EnumFromName<GameObjectType>(id).value_or(GameObjectType::None);
    if (type == GameObjectType::None) LoggerHelper::LogError("Could not convert " + id + " to GameObjectType");
    return type;
}

bool PvpArenaUnitsHandler::TrySpawnPlayerUnitAtCurrentSpot(const std::string& id) {
    if (!CurrentPlayerSpot) return false;
    const auto type = EnumFromName<GameObjectType>(id).value_or(GameObjectType::None);
    if (type == GameObjectType::None) {
        LoggerHelper::LogError("SpawnPlayerUnitAtCurrentSpot(): Could not convert " + id + " to GameObjectType");
        return false;
    }
    Spawn(_playerUnits, type, *CurrentPlayerSpot);
    SelectNextSpot();
    return true;
}

void PvpArenaUnitsHandler::SpawnEnemyUnits(float delay) {
    arrival.Stop();
    arrival = StartRoutine(EnemiesArrive(delay));
}

// Picks one of `count` fighters of an opponent. From level 3 on opponents hardly ever take one twice. From level 8 on
// opponents choose among the best fighters that a player of their level can have: battles can be won and lost there.
int PvpArenaUnitsHandler::ChooseItem(int level, int count, const std::vector<int>& chosen) {
    const auto& config = *PvpArenaHandler::Instance()->Config;
    const int items = int(config.ItemsData.size());
    int first = 0, below = std::min(items, level <= 2 ? 3 : level + 6);
    if (level >= 8) {
        below = std::min(items, config.DefaultCharactersCount + level - 1);
        first = std::max(below - count - 3, 0);
    }
    int item = Random().Range(first, below);
    for (int draws = 0; level > 2 && draws < 40 && std::ranges::count(chosen, item) > 0; ++draws)
        item = Random().Range(first, below);
    return item;
}

Routine PvpArenaUnitsHandler::EnemiesArrive(float delay) {
    _enemyUnitsSpawned = false;
    co_await RealSeconds(Random().Range(1.0f, 2.0f) + delay);
    const auto& arena = *PvpArenaHandler::Instance();
    const auto spots = _spawnSpotsHandler->ActiveEnemySpots;
    const int count = int(spots.size());
    const float shortest = count < 10 ? 0.8f : 0.5f, longest = count < 7 ? 2.4f : count < 10 ? 1.9f : 1.5f;
    std::vector<int> chosen;
    for (int i = 0; i < count; ++i) {
        if (i > 0) co_await RealSeconds(Random().Range(shortest, longest));
        chosen.push_back(ChooseItem(arena.CurrentOpponentLevel, count, chosen));
        const GameObjectType type = GetGameObjectTypeById(arena.Config->ItemsData[chosen.back()].Id);
        if (type != GameObjectType::None) Spawn(_enemyUnits, type, *spots[i]);
    }
    do co_await NextFrame();
    while (_enemyUnits.ordered > 0);
    _enemyUnitsSpawned = true;
}

Task<> PvpArenaUnitsHandler::Spawn(Side& side, GameObjectType type, PvpArenaSpawnSpot& spot) {
    const int before = side.removals;
    ++side.ordered;
    CombatActorBase* unit = co_await SpawnActor(type, spot.transform.Position(), spot.transform.Rotation());
    if (side.removals != before) {
        if (unit) unit->DestroyMe();
        co_return;
    }
    --side.ordered;
    if (!unit) co_return;
    unit->targets.ChangeTypeOfActor(side.type);
    AddUnit(side, *unit);
    if (_battleStarted) unit->MarkForActivationOnStart();
}

void PvpArenaUnitsHandler::AddUnit(Side& side, CombatActorBase& actor) {
    side.units.emplace_back(actor);
    CreateHealthBarForActor(actor, side.type == TypeOfActor::Allias);
}

void PvpArenaUnitsHandler::CreateHealthBarForActor(CombatActorBase& actor, bool ally) const {
    const auto* original = Resources().Load<GameObject>("Prefabs/Arena/HealthBar");
    const float height = actor.customHeight > 0 ? actor.customHeight : actor.currentHeight;
    Transform& over = actor.signs ? *actor.signs : actor.transform;
    const Vector3 place = over.Position() + Vector3::Up * (height + 0.5f);
    auto& bar = *Instantiate(*original, place, Quaternion::Identity, &over).GetComponent<ActorHealthBar>();
    ally ? bar.SetBlueColor() : bar.SetRedColor();
}

void PvpArenaUnitsHandler::Remove(Side& side) {
    ++side.removals;
    side.ordered = 0;
    auto* list = ActorsController::Instance();
    for (const auto& unit : std::exchange(side.units, {})) {
        if (!unit) continue;
        if (list) std::erase(list->CombatActors, unit);
        unit->DestroyMe();
    }
}

void PvpArenaUnitsHandler::RemoveAllPlayerUnits() {
    Remove(_playerUnits);
    if (auto* box = PvpArenaBoxPanel::Instance()) box->SetAllBuyButtonsEnabled();
}

void PvpArenaUnitsHandler::RemoveAllUnits() {
    RemoveAllPlayerUnits();
    RemoveAllEnemyUnits();
}

// --- The battle ---

void PvpArenaUnitsHandler::ActivateAllUnits() {
    _battleStarted = true;
    for (const Side* side : {&_playerUnits, &_enemyUnits})
        for (const auto& unit : std::vector(side->units)) {
            if (!unit) continue;
            unit->MarkForActivationOnStart();  // the unit may have been spawned in this frame
            if (unit->mind.Machine()) unit->Activate();
        }
    if (_spawnSpotsHandler) _spawnSpotsHandler->HideSpotsHolder();
}

// Checks `dead` and the hit points: units that float for a while count as dead but have hit points, and new ones have
// none yet.
bool PvpArenaUnitsHandler::Side::Stand() const {
    return ordered > 0 || std::ranges::any_of(units, [](const auto& unit) {
               return unit && (!unit->dead || (unit->health && unit->health->currentHp > 0));
           });
}

void PvpArenaUnitsHandler::CheckWinConditions(CombatActorBase*) {
    if (!_battleStarted || (EnemyUnitsStand() && PlayerUnitsStand())) return;
    _battleStarted = false;
    const bool won = !EnemyUnitsStand();
    if (auto* screens = PvpArenaGameUI::Instance()) won ? screens->ShowWinScreen() : screens->ShowLoseScreen();
    if (auto* arena = PvpArenaHandler::Instance(); arena && won) arena->PvpArenaDataHandler->AddWins(1);
}

}  // namespace game
