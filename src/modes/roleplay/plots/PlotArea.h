#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Static.h"
#include "engine/base/Task.h"
#include "engine/input/Key.h"
#include "engine/math/Geometry.h"
#include "engine/net/RealtimeListener.h"
#include "engine/net/Room.h"
#include "engine/physics/Collider.h"
#include "engine/render/WorldText.h"

namespace game {

class CombatActorBase;
class UIOffer;

// A piece of the role-play city that a player can buy. There he alone builds, nobody hurts him, and what stands on it
// is there again when he comes back. He owns one at a time, until he sells it or leaves the room: the properties of the
// room say whose it is. What he builds keeps PlotAreaSaveManager.
class PlotArea : public Component, public RealtimeListener {
public:
    // --- The designer's values ---
    std::string _plotId;  // a number of its own, by which rooms and saves know it
    int _price = 200;     // coins
    Ref<WorldText> _signText;
    Ref<GameObject> _signCoin;  // stands before the price
    // Where buyers stand: in the trigger, or around the point if there is one.
    Ref<Collider> _interactionTrigger;
    Ref<Transform> _interactionPoint;
    float _interactionDistance = 2.5f;        // metres
    double _interactionCheckInterval = 0.15;  // seconds between two looks for the player
    std::vector<Ref<Collider>> _buildAreaColliders;
    engine::Key _buyKey = engine::Key::E;
    bool _allowBuyByKey = false;
    Ref<UIOffer> _interactionOffer;  // in place of the common RPAreaPopup
    Ref<GameObject> _rpTaskUI;       // hides while the offer shows
    float _messageDuration = 2;      // seconds that a message stays on the sign
    bool _pushActorsOutside = true;  // from a plot that is somebody's
    float _pushActorInterval = 0.25f;
    float _outsideSpawnOffset = 4;  // metres from its edge to where characters appear that were meant to stand on it
    std::string _alreadyHasPlotMessage = "First sell your old plot";
    std::string _notEnoughCoinsMessage = "Not enough coins";
    std::string _plotAlreadyOwnedMessage = "This plot is already owned";

    // --- Whose it is ---
    std::string _ownerId;  // as GetPlayerId gives it; empty while nobody has it
    std::string _ownerName;
    bool IsOwned() const { return !_ownerId.empty(); }
    bool IsOwner(const std::string& playerId) const { return IsSamePlayerId(_ownerId, playerId); }
    std::string ShownOwner() const { return _ownerName.empty() ? _ownerId : _ownerName; }
    int SellPrice() const { return _price / 2; }
    int GetSaveIndex() const;  // -1 for an id that is no number

    // True when it is bought at once. In a room that is settled there, and coins are taken only then.
    bool TryBuy(const std::string& playerId, const std::string& playerName);
    bool TrySell(const std::string& playerId);
    bool TryBuyForCurrentPlayer();  // or sells what he owns
    // His without payment, as he comes back to it. False when another player has it in this room.
    Task<bool> RestoreOwner(std::string playerId, std::string playerName);
    // Ends once nobody else has had it for so many seconds.
    Task<> StaysFree(double seconds);
    void ClearOwner();
    bool CanBuy() const { return !IsOwned() && CanPayPrice(); }
    bool CanBuy(const std::string& playerId) const { return CanBuy() && !OwnsAnother(playerId); }
    bool CanBuild(const std::string& playerId) const { return IsOwner(playerId); }

    // Of this player, when he leaves for the menu.
    static void ReleaseOnlineOwnershipForCurrentPlayer();
    // Of one who has left the room.
    static void ReleaseOnlineOwnershipForPlayer(const Player& player);
    // Of all who have left, for a new host: the one before may have gone with them.
    static void ReleaseOnlineOwnershipOfLeavers();

    // --- Who is who ---
    static std::string GetCurrentPlayerId();
    static std::string GetPlayerId(const Player& player);
    static std::string GetCurrentPlayerName();
    static bool IsSamePlayerId(const std::string& one, const std::string& other);

    // --- Where it lies, and what that forbids (PlotArea.Rules.cpp) ---
    bool HasBuildArea() const;  // not while the map closes
    bool ContainsPosition(Vector3 point) const;
    bool IsNear(Vector3 point) const;                 // as far as a house on it may reach across the border
    Vector3 GetOutsidePosition(Vector3 point) const;  // at the same height

    static bool AreThere() { return !activePlots->empty(); }
    static bool TryGetPlotAt(Vector3 point, PlotArea*& plot);
    static bool IsInsideAnyPlot(Vector3 point);
    static bool CanBuildAt(Vector3 point, const std::string& playerId);
    static bool IsPlayerProtectedAt(Vector3 point, const std::string& playerId);
    static bool IsBuildingProtectedFromErase(const GameObject& object);
    // Where somebody appears who was meant to stand there: at the point itself unless it lies in a plot.
    static bool TryMovePositionOutsidePlot(Vector3 point, Vector3& outside);
    // Why the player may not build there. With an object its solids must also keep clear of the fence round the plots,
    // with the object at this pose or, when it stands on the map, where it is.
    static bool TryGetBuildDeniedReason(Vector3 point, const std::string& playerId, std::string& reason);
    static bool TryGetBuildDeniedReason(const GameObject& object, const Pose& pose, const std::string& playerId,
                                        std::string& reason);

    void OnEnable() override;
    void Start() override;
    void Update() override;
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;
    void OnRoomProperties(const ValueTable& changed) override;

protected:
    // --- For plots that are paid for otherwise than in coins ---
    virtual bool CanPayPrice() const;
    virtual bool TrySpendPrice(const std::string& playerId);  // if it fails, the sign of the plot says why
    virtual void RefundSellPrice(const std::string& playerId, int amount);
    virtual void OnBought(const std::string& /*playerId*/, const std::string& /*playerName*/) {}
    virtual void OnSold(const std::string& /*playerId*/, const std::string& /*playerName*/, int /*sellPrice*/) {}
    virtual void SaveState() {}

private:
    // What this player has asked the room for. He has not paid yet.
    struct Claim {
        std::string playerId, playerName;
        double until = 0;  // real time; later it no longer keeps him from asking again, but still counts
    };

    bool IsPending() const;
    bool OwnsAnother(const std::string& playerId) const;
    bool CompleteBuy(const std::string& playerId, const std::string& playerName);
    void SetOwner(const std::string& playerId, const std::string& playerName);
    void Refresh();
    void WriteOnSign(const std::string& text);
    void ShowMessage(const std::string& text);
    bool IsPlayerInside() const;
    void RefreshOffer();

    // --- In the room (PlotArea.Room.cpp) ---
    Room* SharedRoom() const;  // the room, whose properties name the owner; null if the owner is not shared
    std::string OwnerKey() const;
    std::string OwnerNameKey() const;
    void AskRoomFor(Room& room, const std::string& playerId, const std::string& playerName);
    void SyncOwnerFromRoomProperties();
    void WriteOwner(Room& room, const std::string& playerId, const std::string& playerName);
    bool IsTaken() const;  // by somebody else
    void ClearOnlineOwnerIfCurrent(const std::string& playerId);
    void PublishOccupiedPlotArea(bool occupied) const;
    void ReleaseOnlineOwnership();
    void FreeInRoom(const std::string& leaver);

    static bool CrossesFence(const GameObject& object, const Pose& pose);

    std::optional<Claim> claim;
    double _temporarySignUntil = 0;  // real time; 0: the sign shows price or owner
    double _nextInteractionCheckTime = 0;
    bool _localPlayerInside = false;
    std::vector<std::pair<Ref<CombatActorBase>, double>> nextPushes;  // when each actor may be pushed again

    static inline Static<std::vector<Ref<PlotArea>>> activePlots;
};

}  // namespace game
