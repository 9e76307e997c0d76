#pragma once

#include <array>

#include "actors/LaserStruct.h"
#include "actors/kinds/Drone.h"
#include "core/TeamType.h"
#include "engine/base/Methods.h"
#include "engine/net/NetworkStream.h"
#include "engine/net/RealtimeListener.h"

namespace game {

class PlayerBody;

// A doll that stays where a player set it up and burns the nearest foe with its eyes. Foes are monsters that hunt
// players and, in a room, other players, except those of its creator's team. The doll disappears when its creator
// leaves, and after its lifetime in any case.
class SquidDoll : public Drone, public Streamed, public RealtimeListener {
public:
    std::array<LaserStruct, 2> _lasers;
    Ref<Transform> head;
    float damage = 4, damageDelay = 0.1f;       // damage of each beam, and seconds between two hits
    static constexpr float usualLifetime = 15;  // seconds
    float lifetime = usualLifetime;

    void Dismiss();  // called by the player who set it up

    void OnEnable() override { Finish(); }  // forgets its target and looks for a new one
    void Start() override;
    void Update() override;
    void Stream(NetworkStream& stream) override;
    void OnPlayerLeft(Player& player) override;

    static MethodTable Methods();

private:
    void Vanish();
    int Creator() const;  // number of the player who set it up
    void CombatTick();
    bool IsFoe(const PlayerBody& player) const;
    Transform* FindTarget() const;
    Vector3 Eyes() const override { return head ? head->Position() : transform.Position(); }
    bool HasLost(Vector3 place) const;
    void Draw();
    Routine Attack();
    void Burn();
    void Finish();

    Ref<Transform> target;
    Vector3 aim;
    std::array<bool, 2> shown{}, hits{};
    float sinceSearch = 0;  // seconds
    TeamType team = TeamType::None;
    RoutineHandle attack;
};

}  // namespace game
