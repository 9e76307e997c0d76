#include "online/lobby/PerformanceChecker.h"

#include <cmath>
#include <map>

#include "catalogue/InteractableGravyObject.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/EnumNames.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/Configuration.h"
#include "online/session/NetCore.h"

namespace game::TarnwickOnline {

// Returns the name of the most frequent object, which may be the reason why the game is slow.
static std::string MostPopularObject() {
    std::map<std::string, int> counts;
    std::string popular = "Empty";
    for (const auto* object : FindComponents<InteractableGravyObject>()) {
        std::string name = object->Name();
        if (const size_t copy = name.find("(Clone)"); copy != name.npos) name.erase(copy);
        if (++counts[name] > counts[popular]) popular = name;
    }
    return popular;
}

void PerformanceChecker::Update() {
    frameSeconds += (Time().RealDelta() - frameSeconds) * 0.1f;
    PING = Realtime().RoundTripTime();
    if (frameSeconds > 0) FPS = std::ceil(1 / frameSeconds);
}

Routine PerformanceChecker::Check() {
    constexpr float interval = 5;  // seconds
    for (bool toldPing = false, toldFrames = false; !(toldPing && toldFrames);) {
        co_await Seconds(interval);
        const Room* room = Realtime().CurrentRoom();
        if (!room) co_return;
        const ServerRoomInfo& played = NetCore::LastSelectedRoom();
        const auto map = NameOf(Configuration::Data().GetMapInfo(played.MapName).Type);
        if (*PING >= MAX_PING_VALUE && !std::exchange(toldPing, true))
            AnalticsManager::MultiplayerHighestPING(played.Mode, map, room->PlayerCount(), room->Name());
        if (*FPS <= MIN_FPS_VALUE && !std::exchange(toldFrames, true))
            AnalticsManager::MultiplayerLowestFPS(played.Mode, map, room->PlayerCount(), MostPopularObject(),
                                                  room->Name());
    }
}

}  // namespace game::TarnwickOnline
