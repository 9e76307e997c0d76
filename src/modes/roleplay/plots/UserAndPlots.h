#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Routine.h"
#include "engine/data/Json.h"

namespace game {

// What one player of a room owns in the role-play city. The room's properties list them, the houses and the plots each
// in a list of its own; the lobby shows both.
struct UserAndPlots {
    // Seconds for which the place of a leaver is kept for him: maybe only his line was cut.
    static constexpr double ownerMayComeBack = 60;

    std::string userId;  // VeltroServer::ShownId: it tells who comes back, which a player's number does not
    std::vector<int> occupiedPlots;

    using List = std::vector<UserAndPlots>;
    static List Read(const Value& json);  // empty for what is none
    // Changes the list with this key in the current room, if there is one. Nobody's change is lost; who owns nothing
    // leaves the list.
    static void Change(const char* key, std::function<void(List&)> change);
    // The same with what the player of this device owns.
    static void ChangeOwn(const char* key, std::function<void(std::vector<int>&)> change);
    // Anybody can write these lists: puts what the player owns back whenever it is gone. `own` says what that is.
    static Routine KeepOwn(const char* key, std::function<std::vector<int>()> own);

    RECORD_FIELDS(userId, occupiedPlots)
};

}  // namespace game
