#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "core/FixedViews.h"
#include "core/Singleton.h"
#include "modes/Match.h"

namespace game::TarnwickOnline {

class CombatActorBase;
class MissionTargetArea;

// The missions of a space map, one after the other: somebody flies into the start area, and then all enemies of the
// mission must be killed. All players of a room do them together, also those who join in the middle of one. Some time
// after the last mission the first one begins again.
class MissionsController : public game::Singleton<MissionsController, Match> {
public:
    struct MissionPreset {
        std::string Description;     // shown to the players during the mission
        Ref<GameObject> PartObject;  // parent of its enemies
        Ref<Transform> AreaPoint;    // where the mission starts
        // Adds the same enemies once more, below a new parent that is still inactive.
        std::function<GameObject&()> AddEnemies;
    };
    enum class Phase { OnTheWay, Fight, Done };

    std::vector<MissionPreset> _missions;

    // Number of the mission in _missions that comes next or is being fought.
    int Mission() const { return _missions.empty() ? 0 : std::max<int>(mission, 0) % int(_missions.size()); }
    int Won() const { return std::max<int>(mission, 0); }  // number of missions that the players of the room have won
    // Both count the enemies of the mission that is being fought.
    int EnemiesLeft() const;
    int EnemiesAtAll() const { return int(enemies.size()); }
    void OnAreaReached();
    void ShowOnScreen() const;  // tells the players what they have to do

protected:
    const Place& KeptAt() const override { return place; }
    void Decide() override;
    void OnTimeUp() override { Enter(Phase::OnTheWay); }
    void OnPhase() override;
    void OnCounted() override;

private:
    struct Enemy {
        int view = 0;
        Ref<CombatActorBase> actor;

        bool IsDown() const;  // also true if the enemy is missing
    };
    const MissionPreset* Next() const;  // the next mission, or the one that is being fought; null after the last
    void ReplaceEnemies();
    void ShowWay(const MissionPreset& next);
    void BeginFight(const MissionPreset& fought);

    static inline const Place place{FixedView::Missions, "Missions.Phase", "Missions.End", "Missions.Counts"};
    Kept<int> mission{*this, "mission"};  // number of missions that have been fought
    // Killed enemies, by the ids of their views; players who join later need to know them.
    Tally fallen{*this, "fallen"};

    int shown = 0;               // value of `mission` for which this device shows the phase
    std::vector<Enemy> enemies;  // of the mission that is being fought
    bool fights = false;         // this device has woken the enemies
    Ref<MissionTargetArea> area;
};

// The place where a mission starts as soon as a ship is in it.
class MissionTargetArea : public Component {
public:
    void OnTriggerStay(Collider& other) override;
};

}  // namespace game::TarnwickOnline
