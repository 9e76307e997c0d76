#pragma once

#include "engine/base/Component.h"
#include "engine/net/Player.h"
#include "engine/net/RealtimeRecords.h"

namespace game {

// Tells who owns a thing in a room: the player who placed it, no matter who carries or drives it now. While he is away
// his things count as the host's. Things that came with the map belong to nobody. Offline everything belongs to the
// player.

// Whether the thing belongs to the player on this device.
bool IsOwnThing(const GameObject& thing);
// Whether the thing belongs to a player on another device.
bool BelongsToFriend(const GameObject& thing);
// Whether the player owns what was placed by the player with the number `placedBy`.
bool IsOf(const Player& player, int placedBy);
// Whether this player has placed the thing himself, perhaps before he left the room and came back with a new number.
bool HasPlaced(const Player& player, int placedBy);
// Removes a thing of this device's player on all devices, also while another player holds it. A vehicle that somebody
// else drives stays.
void TakeAwayOwn(GameObject& thing);
// Removes any thing on all devices, as tools do. If it belongs to another player, the host is asked to do it. The
// caller checks first whether it may be removed: see ModeRules::TryToRemove.
void TakeAway(GameObject& thing);

// Rubble of a destroyed vehicle. It is not shared: every device of a room has its own, and removes it when the owner of
// the vehicle clears the map. Rubble of vehicles that came with the map goes when the host clears it.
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
