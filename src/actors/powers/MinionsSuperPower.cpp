#include "actors/powers/MinionsSuperPower.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "actors/CombatActorBase.h"
#include "actors/Moves.h"
#include "actors/SpawnActor.h"
#include "core/CustomGameplayTools.h"
#include "core/LoggerHelper.h"
#include "engine/base/EnumNames.h"
#include "engine/base/World.h"
#include "engine/nav/NavMesh.h"
#include "modes/arena/pvp/PvpArenaUnitsHandler.h"

namespace game {

void MinionsSuperPower::Wake() {
    SuperPowerBase::Wake();
    for (const std::string& name : _types) {
        const auto type = EnumFromName<GameObjectType>(name);
        if (!type) return LoggerHelper::LogError("MinionsSuperPower", "there is no type " + name);
        _goTypes.push_back(*type);
    }
}

void MinionsSuperPower::SwitchActive(bool activate, Transform* target) {
    SuperPowerBase::SwitchActive(activate, target);
    isAble = false;
    _activateSuperpower.Stop();
    Casting = false;
    if (activate) _activateSuperpower = StartRoutine(ActivateSuperpower());
}

Routine MinionsSuperPower::ActivateSuperpower() {
    Casting = true;
    PlayPose();
    co_await Seconds(2);
    try {
        co_await SpawnMinions();
    } catch (const std::exception& problem) {
        LoggerHelper::LogError("MinionsSuperPower", problem.what());
    }
    co_await Seconds(0.5f);
    EndAttack();
}

Task<> MinionsSuperPower::SpawnMinions() {
    if (_goTypes.empty()) co_return;
    for (int i = 0; i < _minionsCount; ++i) {
        const GameObjectType type = _goTypes[Random().Range(0, int(_goTypes.size()))];
        Vector3 place;
        if (!TryGetRandomPointOnGround(place)) continue;
        CombatActorBase* minion = co_await SpawnActor(type, place, transform.Rotation());
        if (!minion) continue;
        if (!CombatActor || !Casting) {  // the actor was removed meanwhile, or died
            minion->DestroyMe();
            co_return;
        }
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::JoinAsMinion, minion,
                                                         {int(CombatActor->typeOfActor)}, Target::All.LatestOnly());
        if (auto* arena = PvpArenaUnitsHandler::Instance())
            CombatActor->typeOfActor == TypeOfActor::Enemies ? arena->AddEnemyUnit(*minion)
                                                             : arena->AddPlayerUnit(*minion);
    }
}

// Finds a place near the actor that it can walk to, so not the roof of a house beside it. If there is none, as for an
// actor on a small roof, any ground near it will do.
bool MinionsSuperPower::TryGetRandomPointOnGround(Vector3& position) const {
    const Vector3 caller = CombatActor ? CombatActor->transform.Position() : Origin();
    bool found = false;
    for (int i = 0; i < 21; ++i) {
        const auto ground = Navigation().Nearest(GetRandomPos() + Vector3::Up * 1.5f, 3);
        if (!ground) continue;
        const bool near = Navigation().CanReach(caller, *ground);
        if (near || !std::exchange(found, true)) position = *ground;
        if (near) return true;
    }
    return found;
}

Vector3 MinionsSuperPower::GetRandomPos() const {
    const auto offset = [this] {
        const float drawn = Random().Range(-_maxOffsetFromActor, _maxOffsetFromActor);
        return std::copysign(std::clamp(std::abs(drawn), _minOffsetFromActor, _maxOffsetFromActor), drawn);
    };
    const float x = offset();
    return Origin() + Vector3(x, 0, offset());
}

static const MoveMaker callForHelp("MinionsSuperPower", [](const MoveSite& site) {
    auto& power = site.AddPower<MinionsSuperPower>();
    power._types = site.row.calls;
    for (const auto& effect : power.attackFx) site.AddSound(*effect, site.row.sound);
    if (site.row.count > 0) power._minionsCount = site.row.count;
    power._minOffsetFromActor = 2 * std::max(site.size, 1.0f);
    power._maxOffsetFromActor = 3 * std::max(site.size, 1.0f);
});

}  // namespace game
