#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Routine.h"
#include "engine/data/Json.h"

namespace game {

// The houses or plots that one player owns in the role-play city. The room has a property with a list of these for
// houses, and another one for plots. The lobby shows both.
struct UserAndPlots {
    // Seconds for which a plot is kept for an owner who has left, as he may only have lost his connection.
    static constexpr double ownerMayComeBack = 60;

    std::string userId;  // VeltroServer::ShownId, which stays the same when the player comes back, unlike his number
    std::vector<int> occupiedPlots;

    using List = std::vector<UserAndPlots>;
    static List Read(const Value& json);  // empty if the text isn't such a list
    // Changes the list with this key in the current room, if there is one. Changes that players make at the same time
    // are all kept. Players who own nothing any more are removed from the list.
    static void Change(const char* key, std::function<void(List&)> change);
    // Changes what the local player owns, in the same way.
    static void ChangeOwn(const char* key, std::function<void(std::vector<int>&)> change);
    // Puts the local player's entry back whenever it is missing, since anybody can write these lists. `own` returns
    // what he owns.
    static Routine KeepOwn(const char* key, std::function<std::vector<int>()> own);

    RECORD_FIELDS(userId, occupiedPlots)
};

}  // namespace game
