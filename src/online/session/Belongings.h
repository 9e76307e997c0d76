#pragma once

#include "engine/base/Component.h"
#include "engine/net/Player.h"
#include "engine/net/RealtimeRecords.h"

namespace game {

// Who owns the things in a room: the player who placed them, whoever carries or drives them now. While he is away they
// count as the host's. Things that came with the map belong to nobody. Offline everything is the player's own.

// Whether the thing belongs to the player on this device.
bool IsOwnThing(const GameObject& thing);
// Whether the player owns what was placed by the player with the number `placedBy`.
bool IsOf(const Player& player, int placedBy);
// Whether he has placed it himself, perhaps before he left the room and came back with a new number.
bool HasPlaced(const Player& player, int placedBy);
// Removes an own thing on all devices, also while another player holds it. A vehicle that somebody else drives stays.
void TakeAwayOwn(GameObject& thing);
// Removes any thing on all devices, as tools do. If it belongs to another player, the host is asked to do it. The
// caller checks first whether it may be removed: see ModeRules::TryToRemove.
void TakeAway(GameObject& thing);

// Rubble of a destroyed vehicle. It is not shared: every device of a room has its own, and removes it when the owner of
// the vehicle clears the map. The rubble of the map's own vehicles goes when the host does so.
class Wreckage : public Component {
public:
    int placedBy = 0;  // number of the player who had placed the vehicle; 0: it came with the map

    static void Leave(GameObject& rubble, const GameObject& vehicle);
    static void ClearOwn();

    void Start() override;

private:
    void OnCleared(const RoomEvent& event);
};

}  // namespace game
