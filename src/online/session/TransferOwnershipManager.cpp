#include "online/session/TransferOwnershipManager.h"

#include <algorithm>
#include <limits>
#include <set>
#include <utility>

#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/net/BuildingSite.h"
#include "engine/net/RealtimeClient.h"
#include "modes/arena/SoccerMatchManager.h"
#include "online/lobby/GameMode.h"
#include "online/session/KeptByRoom.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/session/SizeOfThing.h"
#include "online/session/bl_EventHandler.h"
#include "vehicles/IVehicle.h"

namespace game {

namespace {

using TarnwickOnline::NetCore;

// Sends a long list in several calls, as one call carries only so many numbers.
void InPieces(const std::vector<int>& numbers, auto send) {
    constexpr size_t most = 2000;
    for (size_t from = 0; from < numbers.size(); from += most)
        send(std::vector(numbers.begin() + from, numbers.begin() + std::min(from + most, numbers.size())));
}

// In a building battle every player keeps his own things.
bool HandsThingsOn() { return Realtime().InRoom() && NetCore::LastSelectedRoom().Mode != GameMode::BuildBattle; }

// Cuts the chain after this player, who holds the view now.
std::vector<int> TrimChainTo(std::vector<int> chain, int player) {
    chain.erase(std::ranges::find(chain, player), chain.end());
    chain.push_back(player);
    return chain;
}

Player* FindFirstActiveOwnerInChain(const std::vector<int>& chain, int except) {
    for (const int number : chain) {
        Player* player = Realtime().CurrentRoom()->Find(number);
        if (number != except && TransferOwnershipManager::IsPlayerAvailableForOwnership(player)) return player;
    }
    return nullptr;
}

CombatActorBase* ActorUnder(const NetworkView& view) { return view.GetComponentInChildren<CombatActorBase>(true); }

// A vehicle with a driver is not handed on, wherever the driver is; nor are things that are tied together, as their
// ropes and hitches exist only on this device.
bool CanTransferView(const NetworkView& view) {
    const auto* vehicle = view.GetComponentInChildren<IVehicle>(true);
    const auto* thing = view.GetComponentInChildren<InteractableGravyObject>(true);
    return !(vehicle && vehicle->playerIn) && !(thing && !thing->GetTiedObjects().empty());
}

// Keeps driven vehicles and tied things that came with the map, such as trailers. Otherwise the next host would control
// them.
void KeepThingsOfMapInUse() {
    for (NetworkView* view : Realtime().Views())
        if (!view->Owner() && !CanTransferView(*view)) view->TakeOwnership();
}

// Only the device that controls a thing may say who gets it. Stored calls that are replayed for newcomers were right
// when they were sent.
bool SpeaksFor(const CallInfo& info, int id) {
    const NetworkView* view = Realtime().FindView(id);
    return info.replayed || (view && view->Controller() == info.sender);
}

bool IsOrphan(const NetworkView& view, const Room& room) {
    const int holder = view.Owner() ? view.Owner() : view.Creator();
    return holder && !room.Find(holder);
}

// Frees a thing that its last owner still carried or drove. Seats and ships free themselves.
void LetGoOf(const NetworkView& view) {
    auto* thing = view.GetComponentInChildren<InteractableGravyObject>(true);
    if (thing && thing->holded) thing->Throw();
    auto* vehicle = view.GetComponentInChildren<IVehicle>(true);
    auto* driven = vehicle && vehicle->playerIn && !vehicle->Seats ? dynamic_cast<Component*>(vehicle) : nullptr;
    if (driven && driven->Type().methods.Has("SetPlayerIn"))
        CustomGameplayTools::InvokeActionForAllGameTypes("SetPlayerIn", driven, {false}, Target::All.LatestOnly());
}

}  // namespace

MethodTable TransferOwnershipManager::Methods() {
    using Manager = TransferOwnershipManager;
    return Component::Methods().With(
        {{"RPC_SetTemporaryOwnershipChain", &Manager::SetTemporaryOwnershipChain, Caller::Anybody},
         {"RPC_RemoveTemporaryOwnershipChain", &Manager::RemoveTemporaryOwnershipChain, Caller::Anybody},
         {"RPC_ReceiveObjects", &Manager::ReceiveObjects, Caller::Anybody},
         {"RPC_ApplyOwnershipTransferSnapshot", &Manager::ReceiveSnapshot, Caller::Anybody},
         {"RPC_ApplyOwnership", &Manager::ApplyOwnership, Caller::Host}});
}

void TransferOwnershipManager::AwakeSingleton() {
    TarnwickOnline::bl_EventHandler::onGamePause->Add(*this, &TransferOwnershipManager::SetLocalGamePaused);
}

void TransferOwnershipManager::Start() {
    StartRoutine(PublishPing());
    StartRoutine(LookAfterViews());
    OnJoinedRoom();
}

void TransferOwnershipManager::RegisterTrackedView(NetworkView* view) {
    if (view && std::ranges::find(myRealtimeHandlers, view) == myRealtimeHandlers.end())
        myRealtimeHandlers.emplace_back(view);
}

void TransferOwnershipManager::RegisterActorViews(const CombatActorBase* actor) {
    if (!actor) return;
    RegisterTrackedView(actor->GetComponent<NetworkView>());
    if (const auto* shell = actor->GetComponentInParent<RealtimeAssetBundleHandler>(true))
        RegisterTrackedView(shell->GetComponent<NetworkView>());
}

// --- Players who are not away ---

bool TransferOwnershipManager::IsPlayerAvailableForOwnership(const Player* player) {
    return player && !player->Get<bool>("IsWatchingAd") && !player->Get<bool>("IsSuspended");
}

int TransferOwnershipManager::GetPlayerOwnershipPing(const Player* player) {
    constexpr int unknown = std::numeric_limits<int>::max();
    const int ping = player ? player->Get<int>("PlayerPing", unknown) : unknown;
    return ping < 0 ? unknown : ping;
}

Player* TransferOwnershipManager::FindFallbackPlayer(int excludedActorNumber) {
    Player* nearest = nullptr;
    const Room* room = Realtime().CurrentRoom();
    for (Player* player : room ? room->Players() : std::vector<Player*>())
        if (player->Number() != excludedActorNumber && IsPlayerAvailableForOwnership(player) &&
            (!nearest || GetPlayerOwnershipPing(player) < GetPlayerOwnershipPing(nearest)))
            nearest = player;
    return nearest;
}

Routine TransferOwnershipManager::PublishPing() {
    while (true) {
        co_await RealSeconds(PlayerPingUpdateInterval);
        if (Realtime().InRoom()) Realtime().Me().Set("PlayerPing", Realtime().RoundTripTime());
    }
}

// --- This device's player goes away and comes back ---

void TransferOwnershipManager::SetLocalApplicationSuspended(bool suspended) {
    if (std::exchange(_localApplicationSuspended, suspended) != suspended) UpdateLocalSuspendedState();
}

void TransferOwnershipManager::SetLocalGamePaused(bool paused) {
    if (std::exchange(_localGamePaused, paused) != paused) UpdateLocalSuspendedState();
}

void TransferOwnershipManager::UpdateLocalSuspendedState() {
    const bool suspended = _localApplicationSuspended || _localGamePaused;
    PublishLocalSuspendedState(suspended, false);
    if (suspended) HandleLocalPlayerBecameUnavailable();
}

void TransferOwnershipManager::PublishLocalSuspendedState(bool isSuspended, bool force) {
    if (!Realtime().InRoom()) {
        _publishedLocalSuspended = false;
        return;
    }
    if (std::exchange(_publishedLocalSuspended, isSuspended) == isSuspended && !force) return;
    Realtime().Me().Set("IsSuspended", isSuspended);
    Realtime().SendNow();
}

void TransferOwnershipManager::OnJoinedRoom() {
    const bool suspended = _localApplicationSuspended || _localGamePaused;
    PublishLocalSuspendedState(suspended, true);
    if (suspended) HandleLocalPlayerBecameUnavailable();
}

void TransferOwnershipManager::HandleLocalPlayerBecameUnavailable() {
    if (!HandsThingsOn()) return;
    SoccerMatchManager::TransferBallOwnershipFromLocalUnavailablePlayer();
    if (const Player* next = Realtime().IsHost() ? FindFallbackPlayer(Realtime().Me().Number()) : nullptr) {
        KeepThingsOfMapInUse();
        Realtime().CurrentRoom()->SetHost(*next);
    }
    ExecuteTransfers(BuildTransferGroups());
    Realtime().SendNow();  // before the device falls asleep
}

void TransferOwnershipManager::PrepareLocalPlayerForAd(std::function<void()> onReady, std::function<void()> onFailed) {
    if (gameObject.ActiveInHierarchy())
        StartRoutine(HandOnBeforeAd(std::move(onReady), std::move(onFailed)));
    else
        onReady();
}

Routine TransferOwnershipManager::HandOnBeforeAd(std::function<void()> onReady, std::function<void()> onFailed) {
    SoccerMatchManager::TransferBallOwnershipFromLocalUnavailablePlayer();
    const Transfers transfers = HandsThingsOn() ? BuildTransferGroups() : Transfers();
    if (transfers.to.empty()) {
        onReady();
        co_return;
    }
    ExecuteTransfers(transfers);
    const int me = Realtime().Me().Number();
    const auto isStillHere = [me](const auto& group) {
        return std::ranges::any_of(group.second, [me](const auto& view) { return view && view->Owner() == me; });
    };
    const double deadline = Time().RealNow() + 2;
    do {
        if (Time().RealNow() >= deadline) {
            onFailed();
            co_return;
        }
        co_await NextFrame();
    } while (std::ranges::any_of(transfers.to, isStillHere));
    co_await NextFrame();
    onReady();
}

// --- Who gets what ---

std::vector<NetworkView*> TransferOwnershipManager::OwnedViewsToHandOn() {
    std::vector<NetworkView*> owned;
    for (const auto& view : myRealtimeHandlers)
        if (view && view->Owner() == Realtime().Me().Number() && CanTransferView(*view)) owned.push_back(view.Get());
    return owned;
}

TransferOwnershipManager::Transfers TransferOwnershipManager::BuildTransferGroups() {
    Transfers transfers;
    const int me = Realtime().Me().Number();
    const Player* fallback = FindFallbackPlayer(me);
    for (NetworkView* view : OwnedViewsToHandOn()) {
        const Chain chain = NormalizeChainForCurrentOwner(*view);
        const Player* before = FindFirstActiveOwnerInChain(chain, me);
        if (const Player* target = before ? before : fallback) RegisterTransfer(transfers, *view, *target, chain);
    }
    return transfers;
}

// Gives back what came here because others were away, to the first of them who has returned.
void TransferOwnershipManager::RebalanceOwnedViews() {
    if (!Realtime().InRoom()) return;
    Transfers transfers;
    for (NetworkView* view : OwnedViewsToHandOn()) {
        if (!_temporaryOwnershipChains.contains(view->Id())) continue;
        const Chain chain = NormalizeChainForCurrentOwner(*view);
        const Player* target = FindFirstActiveOwnerInChain(chain, 0);
        if (target && !target->IsMe()) RegisterTransfer(transfers, *view, *target, chain);
    }
    ExecuteTransfers(transfers);
}

void TransferOwnershipManager::RegisterTransfer(Transfers& transfers, NetworkView& view, const Player& target,
                                                Chain chain) {
    SyncTemporaryOwnershipChain(view.Id(), TrimChainTo(std::move(chain), target.Number()));
    transfers.to[target.Number()].emplace_back(view);
}

void TransferOwnershipManager::ExecuteTransfers(const Transfers& transfers) {
    for (const auto& [number, views] : transfers.to) {
        const Player* target = Realtime().CurrentRoom()->Find(number);
        std::vector<int> ids;
        for (const auto& view : views) ids.push_back(view->Id());
        InPieces(ids, [&](const std::vector<int>& some) {
            ViewOf(gameObject)->Call(&TransferOwnershipManager::ReceiveObjects, Target::All, number, some);
        });
        for (const auto& view : views) {
            SendOwnershipTransferSnapshot(*view, *target);
            view->PassTo(*target);
        }
    }
}

// Ends the chain at the present owner: another player may have taken the view since the chain was written.
TransferOwnershipManager::Chain TransferOwnershipManager::NormalizeChainForCurrentOwner(const NetworkView& view) {
    const int owner = view.Owner() ? view.Owner() : Realtime().Me().Number();
    const auto stored = _temporaryOwnershipChains.find(view.Id());
    if (stored == _temporaryOwnershipChains.end()) return {owner};
    Chain chain = stored->second;
    if (chain.back() == owner) return chain;
    chain = TrimChainTo(std::move(chain), owner);
    SyncTemporaryOwnershipChain(view.Id(), chain);
    return chain;
}

void TransferOwnershipManager::SyncTemporaryOwnershipChain(int view, const Chain& chain) {
    NetworkView* own = ViewOf(gameObject);
    const Target all = Target::All.ViaServer().LatestOnly(std::to_string(view));
    if (chain.size() >= 2) {
        _temporaryOwnershipChains[view] = chain;
        own->Call(&TransferOwnershipManager::SetTemporaryOwnershipChain, all, view, chain);
    } else if (_temporaryOwnershipChains.erase(view)) {
        own->Call(&TransferOwnershipManager::RemoveTemporaryOwnershipChain, all, view);
    }
}

void TransferOwnershipManager::SetTemporaryOwnershipChain(int view, const std::vector<int>& actorNumbers,
                                                          const CallInfo& info) {
    if (!SpeaksFor(info, view)) return;
    Chain chain;
    const Room* room = Realtime().CurrentRoom();
    for (const int number : actorNumbers)
        if (room && room->Find(number) && !std::ranges::count(chain, number)) chain.push_back(number);
    if (chain.size() >= 2)
        _temporaryOwnershipChains[view] = std::move(chain);
    else
        _temporaryOwnershipChains.erase(view);
}

void TransferOwnershipManager::RemoveTemporaryOwnershipChain(int view, const CallInfo& info) {
    if (SpeaksFor(info, view)) _temporaryOwnershipChains.erase(view);
}

void TransferOwnershipManager::ReceiveObjects(int targetActorNumber, const std::vector<int>& viewIds,
                                              const CallInfo& info) {
    if (targetActorNumber != Realtime().Me().Number()) return;
    for (const int id : viewIds) {
        if (!SpeaksFor(info, id)) continue;
        RegisterTrackedView(Realtime().FindView(id));
        handedHere[id] = Time().RealNow() + 2;
    }
}

Routine TransferOwnershipManager::LookAfterViews() {
    while (true) {
        co_await RealSeconds(1);
        const int me = Realtime().Me().Number();
        std::erase_if(myRealtimeHandlers, [me](const auto& view) { return !view || view->Owner() != me; });
        std::erase_if(_temporaryOwnershipChains, [](const auto& chain) { return !Realtime().FindView(chain.first); });
        TakeAwaitedViews();
    }
}

// --- Other players go away, come back and leave ---

void TransferOwnershipManager::OnPlayerProperties(Player& player, const ValueTable& changed) {
    if (player.IsMe() || IsPlayerAvailableForOwnership(&player)) return;
    if (changed.Has("IsWatchingAd") || changed.Has("IsSuspended")) RebalanceOwnedViews();
}

// Every device removes the player from the chains by itself.
void TransferOwnershipManager::OnPlayerLeft(Player& leaver) {
    for (auto& [view, chain] : _temporaryOwnershipChains) std::erase(chain, leaver.Number());
    std::erase_if(_temporaryOwnershipChains, [](const auto& chain) { return chain.second.size() < 2; });
    if (Realtime().IsHost()) TransferDepartedPlayerObjectsToHost(leaver);
    RebalanceOwnedViews();
}

void TransferOwnershipManager::OnHostSwitched(Player& host) {
    if (!host.IsMe()) return;
    for (const NetworkView* view : Realtime().Views())
        if (!view->Owner()) GoOnWithActorUnder(*view);
    ClaimOrphanedViewsForHost();
    RebalanceOwnedViews();
}

void TransferOwnershipManager::TransferDepartedPlayerObjectsToHost(const Player& departed) {
    if (const int claimed = ClaimOrphanedViewsForHost())
        Log::Info(std::to_string(claimed) + " objects of " + departed.Nickname() + " now belong to the host, " +
                  Realtime().Me().Nickname());
}

// Takes over the things of all players who have left, also of those who left before this device was the host. The
// bodies of these players are removed.
int TransferOwnershipManager::ClaimOrphanedViewsForHost() {
    const Room* room = Realtime().CurrentRoom();
    if (!room) return 0;
    const auto managers = RightsInRooms().managers;  // matches hand over their own views
    std::vector<int> viewOwnerPairs;
    std::set<NetPlayer*> bodies;
    for (NetworkView* view : Realtime().Views()) {
        const auto isIt = [view](const auto& some) { return view->Id() >= some.first && view->Id() <= some.last; };
        if (!IsOrphan(*view, *room) || std::ranges::any_of(managers, isIt)) continue;
        if (auto* avatar = view->GetComponentInParent<NetPlayer>(true)) {
            bodies.insert(avatar);
            continue;
        }
        viewOwnerPairs.insert(viewOwnerPairs.end(), {view->Id(), Realtime().Me().Number()});
        LetGoOf(*view);
        if (view->Owner()) GoOnWithActorUnder(*view);
    }
    for (NetPlayer* body : bodies) Realtime().DestroyForAll(body->gameObject);
    InPieces(viewOwnerPairs, [&](const std::vector<int>& some) {
        ViewOf(gameObject)->Call(&TransferOwnershipManager::ApplyOwnership, Target::All.Buffered().ViaServer(), some);
    });
    return int(viewOwnerPairs.size() / 2);
}

void TransferOwnershipManager::ApplyOwnership(const std::vector<int>& viewOwnerPairs) {
    for (size_t i = 0; i + 1 < viewOwnerPairs.size(); i += 2) awaited[viewOwnerPairs[i]] = viewOwnerPairs[i + 1];
    TakeAwaitedViews();
}

// Takes the views that were handed to this player before they were built here. If another player has taken one
// meanwhile, it stays his.
void TransferOwnershipManager::TakeAwaitedViews() {
    const Room* room = Realtime().CurrentRoom();
    if (!room) return awaited.clear();
    std::erase_if(awaited, [this, room](const auto& passed) {
        NetworkView* view = Realtime().FindView(passed.first);
        if (!view) return !room->Find(passed.second) || !BuildingSite::IsPlanned(passed.first);
        if (!IsOrphan(*view, *room)) return true;
        view->SetOwnerHere(passed.second);
        view->SetControllerHere(passed.second);
        if (view->IsMine()) RegisterTrackedView(view);
        return true;
    });
}

// --- Actors ---

void TransferOwnershipManager::SendOwnershipTransferSnapshot(const NetworkView& view, const Player& target) {
    const CombatActorBase* actor = ActorUnder(view);
    if (!actor) return;
    const Transform& place = actor->transform;
    ViewOf(gameObject)
        ->Call(&TransferOwnershipManager::ReceiveSnapshot, target, target.Number(), view.Id(), place.Position(),
               place.Rotation(), place.LocalScale());
}

void TransferOwnershipManager::ReceiveSnapshot(int targetActorNumber, int view, Vector3 position, Quaternion rotation,
                                               Vector3 scale, const CallInfo& info) {
    if (targetActorNumber != Realtime().Me().Number() || !SpeaksFor(info, view) || !IsSizeOfThing(scale)) return;
    _ownershipTransferSnapshots[view] = {position, rotation, scale};
    ApplySnapshot(view);
}

void TransferOwnershipManager::ApplySnapshot(int view) {
    const auto known = _ownershipTransferSnapshots.find(view);
    const NetworkView* passed = Realtime().FindView(view);
    CombatActorBase* actor = passed ? ActorUnder(*passed) : nullptr;
    if (actor && known != _ownershipTransferSnapshots.end())
        actor->ApplyOwnershipTransferSnapshot(known->second.Position, known->second.Rotation, known->second.Scale);
}

// Things that this device's player takes from others must be handed on, too, when he goes away.
void TransferOwnershipManager::OnOwnershipPassed(NetworkView& view, int) {
    if (view.Owner() != Realtime().Me().Number()) return;
    if (!view.isFixed && view.GetComponentInChildren<InteractableGravyObject>(true)) RegisterTrackedView(&view);
    if (const auto handed = handedHere.extract(view.Id()); handed && Time().RealNow() < handed.mapped())
        LetGoOf(view);  // the player who held it is away
    ApplySnapshot(view.Id());
    _ownershipTransferSnapshots.erase(view.Id());
    GoOnWithActorUnder(view);
}

void TransferOwnershipManager::GoOnWithActorUnder(const NetworkView& view) {
    if (CombatActorBase* actor = ActorUnder(view)) StartRoutine(GoOnWith(Ref<CombatActorBase>(actor)));
}

Routine TransferOwnershipManager::GoOnWith(Ref<CombatActorBase> actor) {
    co_await NextFrame();
    co_await NextFrame();
    const NetworkView* view = actor ? ViewOf(actor->gameObject) : nullptr;
    if (view && view->IsMine()) actor->RestoreBehaviourAfterOwnershipGained();
}

}  // namespace game
