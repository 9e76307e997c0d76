#pragma once

#include <functional>
#include <map>
#include <string_view>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Methods.h"
#include "engine/base/Routine.h"
#include "engine/net/NetworkView.h"
#include "engine/net/Player.h"
#include "engine/net/RealtimeListener.h"

namespace game {

class CombatActorBase;

// Hands the objects of a player who is away to other players, so that the objects do not stand still, and those of a
// player who has left to the host. It knows the objects that were registered with it, and those that this device's
// player takes from others.
//
// A player is away while he watches an ad, while his application rests, or while his pause menu is open. The others
// read it in his properties.
class TransferOwnershipManager : public NewestSingleton<TransferOwnershipManager>, public RealtimeListener {
public:
    static constexpr float PlayerPingUpdateInterval = 2;  // seconds

    // Objects that this device's player may have to hand on.
    std::vector<Ref<NetworkView>> myRealtimeHandlers;

    void RegisterTrackedView(NetworkView* view);
    void RegisterActorViews(const CombatActorBase* actor);  // the actor's own view and that of its shell

    // Hands everything on before an ad starts, then calls `onReady` or `onFailed`.
    void PrepareLocalPlayerForAd(std::function<void()> onReady, std::function<void()> onFailed);
    // Call it when this device's player goes away.
    void TransferAllObjectsOwnership() { HandleLocalPlayerBecameUnavailable(); }
    void SetLocalApplicationSuspended(bool suspended);

    static bool IsPlayerUnavailableForOwnership(const Player* player) { return !IsPlayerAvailableForOwnership(player); }
    static bool IsPlayerAvailableForOwnership(const Player* player);
    // Milliseconds. A player who does not tell has the largest int.
    static int GetPlayerOwnershipPing(const Player* player);
    // The player with the shortest way to the server, of those who are not away; null if there is none.
    static Player* FindFallbackPlayer(int excludedActorNumber);

    void AwakeSingleton() override;
    void Start() override;
    void OnApplicationPause(bool paused) override { SetLocalApplicationSuspended(paused); }
    void OnApplicationFocus(bool focused) override { SetLocalApplicationSuspended(!focused); }

    void OnJoinedRoom() override;
    void OnLeftRoom() override { _publishedLocalSuspended = false; }
    void OnPlayerLeft(Player& leaver) override;
    void OnHostSwitched(Player& host) override;
    void OnPlayerProperties(Player& player, const ValueTable& changed) override;
    void OnOwnershipPassed(NetworkView& view, int previousOwner) override;

    static MethodTable Methods();

private:
    // Numbers of the players who held a view one after the other, up to its present owner. When players come back, the
    // view returns along this chain.
    using Chain = std::vector<int>;
    struct Transfers {
        std::map<int, std::vector<Ref<NetworkView>>> to;  // by number of the new owner
    };
    struct OwnershipTransferSnapshot {
        Vector3 Position;
        Quaternion Rotation;
        Vector3 Scale = Vector3::One;
    };

    // --- This device's player ---
    void SetLocalGamePaused(bool paused);
    void UpdateLocalSuspendedState();
    void PublishLocalSuspendedState(bool isSuspended, bool force);
    void HandleLocalPlayerBecameUnavailable();
    Routine HandOnBeforeAd(std::function<void()> onReady, std::function<void()> onFailed);
    Routine PublishPing();
    Routine LookAfterViews();

    // --- Handing on ---
    std::vector<NetworkView*> OwnedViewsToHandOn();
    Transfers BuildTransferGroups();
    void RebalanceOwnedViews();
    void RegisterTransfer(Transfers& transfers, NetworkView& view, const Player& target, Chain chain);
    void ExecuteTransfers(const Transfers& transfers);
    Chain NormalizeChainForCurrentOwner(const NetworkView& view);
    void SyncTemporaryOwnershipChain(int view, const Chain& chain);

    // --- What the host takes over ---
    void TransferDepartedPlayerObjectsToHost(const Player& departed);
    int ClaimOrphanedViewsForHost();  // returns how many
    void TakeAwaitedViews();

    // --- Actors ---
    void SendOwnershipTransferSnapshot(const NetworkView& view, const Player& target);
    void ApplySnapshot(int view);
    void GoOnWithActorUnder(const NetworkView& view);
    Routine GoOnWith(Ref<CombatActorBase> actor);

    // --- Calls from other devices ---
    void SetTemporaryOwnershipChain(int view, const std::vector<int>& actorNumbers, const CallInfo& info);
    void RemoveTemporaryOwnershipChain(int view, const CallInfo& info);
    void ReceiveObjects(int targetActorNumber, const std::vector<int>& viewIds, const CallInfo& info);
    void ReceiveSnapshot(int targetActorNumber, int view, Vector3 position, Quaternion rotation, Vector3 scale,
                         const CallInfo& info);
    void ApplyOwnership(const std::vector<int>& viewOwnerPairs);

    std::map<int, Chain> _temporaryOwnershipChains;  // by the id of the view; only chains of two players or more
    std::map<int, OwnershipTransferSnapshot> _ownershipTransferSnapshots;
    // Ids of views that come here because their owner is away, and the real time until which that counts.
    std::map<int, double> handedHere;
    std::map<int, int> awaited;  // ids of views that are not built here yet, and their new owners
    bool _localApplicationSuspended = false, _localGamePaused = false, _publishedLocalSuspended = false;
};

}  // namespace game
