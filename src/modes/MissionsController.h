#pragma once

#include <vector>

#include "core/FixedViews.h"
#include "core/Singleton.h"
#include "modes/Match.h"

namespace game::TarnwickOnline {

class CombatActorBase;
class MissionTargetArea;

// The missions of a space map, one after the other: somebody flies into the start area, and then all enemies of the
// mission must fall. All players of a room do them together, also who comes in the middle of one.
class MissionsController : public game::Singleton<MissionsController, Match> {
public:
    struct MissionPreset {
        std::string Description;     // what the players read meanwhile
        Ref<GameObject> PartObject;  // with its enemies
        Ref<Transform> AreaPoint;    // where it starts
    };
    enum class Phase { OnTheWay, Fight, Done };

    std::vector<MissionPreset> _missions;

    int Mission() const { return mission; }
    // Of the mission that is fought.
    int EnemiesLeft() const;
    int EnemiesAtAll() const { return int(enemies.size()); }
    void OnAreaReached();
    void ShowOnScreen() const;  // what the players have to do

protected:
    const Place& KeptAt() const override { return place; }
    void Decide() override;
    void OnPhase() override;
    void OnCounted() override { ShowOnScreen(); }

private:
    struct Enemy {
        int view = 0;
        Ref<CombatActorBase> actor;

        bool IsDown() const;  // or missing
    };
    const MissionPreset* Next() const;  // or the one that is fought; null after the last
    void ShowWay(const MissionPreset& next);
    void BeginFight(const MissionPreset& fought);

    static inline const Place place{FixedView::Missions, "Missions.Phase", "Missions.End", "Missions.Counts"};
    Kept<int> mission{*this, "mission"};
    Tally fallen{*this, "fallen"};  // by the ids of their views, for who comes later

    std::vector<Enemy> enemies;  // of the mission that is fought
    bool fights = false;         // they are awake here
    Ref<MissionTargetArea> area;
};

// Where a mission starts. It goes when a ship flies into it.
class MissionTargetArea : public Component {
public:
    void OnTriggerEnter(Collider& other) override;
};

}  // namespace game::TarnwickOnline
