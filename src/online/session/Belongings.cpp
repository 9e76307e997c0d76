#include "online/session/Belongings.h"

#include <algorithm>

#include "catalogue/GameObjectManager.h"
#include "core/Authority.h"
#include "core/GameStatus.h"
#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "vehicles/IVehicle.h"

namespace game {

static int PlacedBy(const GameObject& thing) {
    const NetworkView* view = ViewOf(thing);
    return view ? view->Creator() : 0;
}

// Returns the player who has this number now, or had it before he left and came back; null if he is away. One player
// may have two games in the room, in a second window or with a copied data folder: then things belong to the game that
// placed them while it is there, and afterwards to the one that came last.
static const Player* FindPlacer(int placedBy) {
    const Room* room = Realtime().CurrentRoom();
    if (!room) return nullptr;
    const Player* placer = room->Find(placedBy);
    if (placer) return placer;
    for (const Player* each : room->Players())
        if (each->Had(placedBy)) placer = each;
    return placer;
}

bool HasPlaced(const Player& player, int placedBy) { return FindPlacer(placedBy) == &player; }

bool IsOf(const Player& player, int placedBy) {
    const Player* placer = FindPlacer(placedBy);
    return placer ? placer == &player : player.IsHost();
}

bool IsOwnThing(const GameObject& thing) {
    if (!GameStatus::IsOnline()) return true;
    const int placedBy = PlacedBy(thing);
    return placedBy && IsOf(Realtime().Me(), placedBy);
}

bool BelongsToFriend(const GameObject& thing) {
    return GameStatus::IsOnline() && PlacedBy(thing) && !IsOwnThing(thing);
}

static bool IsDrivenByFriend(const GameObject& thing) {
    const NetworkView* view = GameStatus::IsOnline() ? ViewOf(thing) : nullptr;
    return view && !view->IsMine() &&
           std::ranges::any_of(view->GetComponentsInChildren<IVehicle>(true),
                               [](const IVehicle* vehicle) { return vehicle->playerIn; });
}

// Only the device that controls a thing can destroy it for all, so this one takes control first.
static Task<> TakeBackAndDestroy(Ref<NetworkView> view) {
    constexpr double patience = 2;  // seconds
    const double end = Time().RealNow() + patience;
    view->TakeOwnership();
    while (view && !view->IsMine() && Time().RealNow() < end) co_await NextFrame();
    if (view && view->IsMine()) Realtime().DestroyForAll(view->gameObject);
}

void TakeAwayOwn(GameObject& thing) {
    if (IsDrivenByFriend(thing)) return;
    PlotAreaSaveManager::RemovedByPlayer(thing);  // otherwise it would come back with the saved plot
    NetworkView* view = GameStatus::IsOnline() ? ViewOf(thing) : nullptr;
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
    if (GameStatus::IsOnline()) rubble.AddComponent<Wreckage>().placedBy = owner;
}

void Wreckage::Start() { Realtime().Receive(clearedEvent, Caller::Anybody, *this, &Wreckage::OnCleared); }

void Wreckage::ClearOwn() { Realtime().RaiseEvent(clearedEvent, ValueList{}, Target::All); }

void Wreckage::OnCleared(const RoomEvent& event) {
    const Player* sender = Realtime().CurrentRoom()->Find(event.sender);
    if (sender && IsOf(*sender, placedBy) && ModeRules::Current().MayErase(gameObject)) Destroy(gameObject);
}

}  // namespace game
