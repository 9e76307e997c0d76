#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeListener.h"

namespace game {

class NetPlayer;

// The prison of the role-play city: its cells, and who sits in them.
class PrisonManager : public Singleton<PrisonManager, NetworkComponent>, public RealtimeListener {
public:
    struct Jail {
        Ref<Transform> jailTransform;  // where a prisoner stands
        std::vector<int> prisoners;    // by actor number
    };

    std::vector<Jail> jails;
    Ref<Transform> exitPoint;  // where those appear whose term is over

    // Where a prisoner stands in the cell that is nearest to this place, facing the bars. Null without cells.
    const Transform* FindCell(Vector3 place) const;
    // Puts him into the emptiest cell, for so many seconds. False when there is none.
    bool PutInTheJail(NetPlayer* player, int term);

    // On all devices. Only the police bring somebody, and each prisoner says himself that he is out.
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
