#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game {

class CombatActorBase;

// The two teams of the team shooter, and its rounds.
class TeamsManager : public Component {
public:
    enum class TeamType { None, Alpha, Delta, All };

    static TeamsManager* Instance() { return instance->Get(); }

    bool IsRoundEnded = false;

    virtual void UpdateKills() = 0;
    virtual void RespawnEnemy(CombatActorBase& actor) = 0;  // at a spawn point of its team

protected:
    static inline Static<Ref<TeamsManager>> instance;
};

constexpr const char* NameOf(TeamsManager::TeamType team) {
    constexpr const char* names[]{"None", "Alpha", "Delta", "All"};
    return int(team) >= 0 && int(team) < 4 ? names[int(team)] : "";
}

}  // namespace game
