#pragma once

#include "engine/base/Component.h"
#include "engine/net/Player.h"
#include "engine/net/RealtimeRecords.h"

namespace game {

// Whose the things of a room are: his who placed them, whoever moves them now, and the host's while that one is away.
// What the map brought is nobody's. Offline all is the player's.

bool IsOwnThing(const GameObject& thing);
// The same for any player of the room: whether what the player with the number `placedBy` has placed is his.
bool IsOf(const Player& player, int placedBy);
// Whether he is that one himself. Who comes back has a new number.
bool HasPlaced(const Player& player, int placedBy);
// Takes an own thing away for all, also when another has had it in his hands. Who sits at its wheel keeps it.
void TakeAwayOwn(GameObject& thing);
// The same for any thing, as tools do it: what another player has placed only he or the host can take away for all, so
// the host is asked. Whether it may go is for whoever calls this to ask, see ModeRules::TryToRemove.
void TakeAway(GameObject& thing);

// Rubble that a vehicle leaves behind. Each device of a room has its own, and all of it goes when the vehicle's owner
// clears the map; that of the map's vehicles is the host's.
class Wreckage : public Component {
public:
    int placedBy = 0;  // whose vehicle it was

    static void Leave(GameObject& rubble, const GameObject& vehicle);
    static void ClearOwn();

    void Start() override;

private:
    void OnCleared(const RoomEvent& event);
};

}  // namespace game
