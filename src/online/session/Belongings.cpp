#include "online/session/Belongings.h"

#include <algorithm>

#include "catalogue/GameObjectManager.h"
#include "content/VeltroServer.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/net/RealtimeClient.h"
#include "modes/ModeRules.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "modes/roleplay/plots/UserAndPlots.h"
#include "online/session/Authority.h"
#include "online/session/NetCore.h"
#include "online/session/RealtimeAssetBundleHandler.h"

namespace game {

using TarnwickOnline::NetCore;

static int PlacedBy(const GameObject& thing) {
    const NetworkView* view = ViewOf(thing);
    return view ? view->Creator() : 0;
}

// --- Who comes back ---

// A property of the room: which numbers each player has had in it, listed as plots are, the last comer at the end.
static constexpr const char* numbersOfPlayers = "NumbersOfPlayers";

void NoteOwnNumber() {
    constexpr size_t mostPlayers = 50;  // a room has little space for properties
    const int number = Realtime().Me().Number();
    UserAndPlots::Change(numbersOfPlayers, [me = VeltroServer::ShownId(), number](UserAndPlots::List& all) {
        UserAndPlots own{me, {}};
        const auto before = std::ranges::find(all, me, &UserAndPlots::userId);
        if (before != all.end()) {
            own = *before;
            all.erase(before);
        }
        own.occupiedPlots.push_back(number);
        all.push_back(own);
        if (all.size() > mostPlayers) all.erase(all.begin());
    });
}

// The number that he had last who once had this one.
static int LatestNumber(const Room& room, int number) {
    static const Static<std::pair<std::string, UserAndPlots::List>> known;  // this is asked for thousands of things
    if (auto list = room.Get<std::string>(numbersOfPlayers); list != known->first)
        *known = {list, UserAndPlots::Read(list)};
    for (const UserAndPlots& each : known->second)
        if (std::ranges::count(each.occupiedPlots, number)) return each.occupiedPlots.back();
    return number;
}

bool IsOf(int player, int placedBy) {
    const Room* room = Realtime().CurrentRoom();
    if (!room) return false;
    if (!room->Find(placedBy)) placedBy = LatestNumber(*room, placedBy);
    return player == placedBy || (player == room->Host().Number() && !room->Find(placedBy));
}

bool IsOwnThing(const GameObject& thing) {
    if (!NetCore::IsOnline()) return true;
    const int placedBy = PlacedBy(thing);
    return placedBy && IsOf(Realtime().Me().Number(), placedBy);
}

// Only who controls a thing can destroy it for all.
static Task<> TakeBackAndDestroy(Ref<NetworkView> view) {
    constexpr double patience = 2;  // seconds
    const double end = Time().RealNow() + patience;
    view->TakeOwnership();
    while (view && !view->IsMine() && Time().RealNow() < end) co_await NextFrame();
    if (view && view->IsMine()) Realtime().DestroyForAll(view->gameObject);
}

void TakeAwayOwn(GameObject& thing) {
    PlotAreaSaveManager::RemovedByPlayer(thing);  // else it stands there again tomorrow
    NetworkView* view = NetCore::IsOnline() ? ViewOf(thing) : nullptr;
    if (!view)
        Destroy(thing);
    else if (view->IsMine())
        Realtime().DestroyForAll(view->gameObject);
    else
        TakeBackAndDestroy(Ref<NetworkView>(view));
}

void TakeAway(GameObject& thing) {
    auto* shell = thing.GetComponentInParent<RealtimeAssetBundleHandler>(true);
    if (!shell && IsOwnThing(thing)) return TakeAwayOwn(thing);
    PlotAreaSaveManager::RemovedByPlayer(thing);
    if (shell && !DecidesFor(shell->gameObject) && !DecidesForRoom())
        shell->View().Call(&RealtimeAssetBundleHandler::OnAskedToGo, Target::Host);
    else
        Remove(thing);
}

// --- Wreckage ---

static constexpr uint8_t clearedEvent = 124;

void Wreckage::Leave(GameObject& rubble, const GameObject& vehicle) {
    if (auto* catalogue = GameObjectManager::Instance()) catalogue->garbage.emplace_back(rubble);
    const int owner = PlacedBy(vehicle);
    if (NetCore::IsOnline()) rubble.AddComponent<Wreckage>().placedBy = owner;
}

void Wreckage::Start() { Realtime().Receive(clearedEvent, Caller::Anybody, *this, &Wreckage::OnCleared); }

void Wreckage::ClearOwn() { Realtime().RaiseEvent(clearedEvent, ValueList{}, Target::All); }

void Wreckage::OnCleared(const RoomEvent& event) {
    if (IsOf(event.sender, placedBy) && ModeRules::Current().MayErase(gameObject)) Destroy(gameObject);
}

}  // namespace game
