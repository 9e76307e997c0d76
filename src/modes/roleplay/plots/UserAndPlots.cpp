#include "modes/roleplay/plots/UserAndPlots.h"

#include <algorithm>

#include "content/VeltroServer.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"

namespace game {

UserAndPlots::List UserAndPlots::Read(const Value& json) {
    std::string problem;
    const auto list = GeneralJson::Read<List>(json.To<std::string>().value_or(""), &problem);
    if (!problem.empty()) Log::Warning("Roleplay occupied plots parse failed: " + problem);
    return list.value_or(List());
}

void UserAndPlots::Change(const char* key, std::function<void(List&)> change) {
    if (!Realtime().InRoom()) return;
    Realtime().CurrentRoom()->Change(key, [change = std::move(change)](const Value& now) -> Value {
        List all = Read(now);
        change(all);
        std::erase_if(all, [](const UserAndPlots& each) { return each.occupiedPlots.empty(); });
        return GeneralJson::Write(all);
    });
}

void UserAndPlots::ChangeOwn(const char* key, std::function<void(std::vector<int>&)> change) {
    Change(key, [change = std::move(change), me = VeltroServer::ShownId()](List& all) {
        auto own = std::ranges::find(all, me, &UserAndPlots::userId);
        if (own == all.end()) own = all.insert(own, {me, {}});
        change(own->occupiedPlots);
    });
}

Routine UserAndPlots::KeepOwn(const char* key, std::function<std::vector<int>()> own) {
    for (std::string before;; co_await RealSeconds(1)) {
        const Room* room = Realtime().CurrentRoom();
        const auto now = room ? room->Get<std::string>(key) : before;
        if (now == before) continue;
        before = now;
        const List all = Read(now);
        const auto entry = std::ranges::find(all, VeltroServer::ShownId(), &UserAndPlots::userId);
        const std::vector<int> mine = own();
        const bool isThere = std::ranges::all_of(
            mine, [&](int plot) { return entry != all.end() && std::ranges::count(entry->occupiedPlots, plot) > 0; });
        if (!isThere) ChangeOwn(key, [mine](std::vector<int>& plots) { plots = mine; });
    }
}

}  // namespace game
