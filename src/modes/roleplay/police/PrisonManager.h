#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeListener.h"

namespace game {

class NetPlayer;

// The prison of the role-play city, with its cells and prisoners.
class PrisonManager : public Singleton<PrisonManager, NetworkComponent>, public RealtimeListener {
public:
    struct Jail {
        Ref<Transform> jailTransform;  // where prisoners stand
        std::vector<int> prisoners;    // numbers of the players
    };

    std::vector<Jail> jails;
    Ref<Transform> exitPoint;  // where players appear when their term is over

    // The place for prisoners in the cell nearest to `place`, facing the bars. Null if there are no cells.
    const Transform* FindCell(Vector3 place) const;
    // Puts the player into the cell with the fewest prisoners, for `term` seconds. Returns false if he has no body to
    // put there.
    bool PutInTheJail(NetPlayer* player, int term);

    // Called on all devices. Only policemen can add prisoners, and only the prisoner himself reports that he is out.
    void AddPriosner(int prisoner, int cell, const CallInfo& info);
    void RemovePriosner(int prisoner, const CallInfo& info);
    void OnPlayerLeft(Player& leaver) override;

    void Wake() override;

    static MethodTable Methods();

private:
    void EnsureJailTransforms();
    Transform& FindJailRoot() const;
    void Remove(int prisoner);
};

}  // namespace game
