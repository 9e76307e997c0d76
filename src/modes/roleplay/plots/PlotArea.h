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

// A plot of the role-play city that a player can buy. Only its owner can build there, nobody can hurt him on it, and
// his buildings are there again when he comes back. A player owns one plot at a time, until he sells it or leaves the
// room. Properties of the room name the owner. PlotAreaSaveManager saves the buildings.
class PlotArea : public Component, public RealtimeListener {
public:
    // --- Set in the scene ---
    std::string _plotId;  // a unique number, by which rooms and saves identify the plot
    int _price = 200;     // coins
    Ref<WorldText> _signText;
    Ref<GameObject> _signCoin;  // shown in front of the price
    // Where buyers have to stand: inside the trigger, or near the point if there is one.
    Ref<Collider> _interactionTrigger;
    Ref<Transform> _interactionPoint;
    float _interactionDistance = 2.5f;        // metres
    double _interactionCheckInterval = 0.15;  // seconds between two checks whether the player is there
    std::vector<Ref<Collider>> _buildAreaColliders;
    engine::Key _buyKey = engine::Key::E;
    bool _allowBuyByKey = false;
    Ref<UIOffer> _interactionOffer;  // used instead of the common RPAreaPopup; may be null
    Ref<GameObject> _rpTaskUI;       // hidden while the offer is shown
    float _messageDuration = 2;      // seconds that a message stays on the sign
    bool _pushActorsOutside = true;  // removes actors from plots that have an owner
    float _pushActorInterval = 0.25f;
    // Metres from the edge of the plot at which characters appear that would otherwise appear on it.
    float _outsideSpawnOffset = 4;
    std::string _alreadyHasPlotMessage = "First sell your old plot";
    std::string _notEnoughCoinsMessage = "Not enough coins";
    std::string _plotAlreadyOwnedMessage = "This plot is already owned";

    // --- The owner ---
    std::string _ownerId;  // as returned by GetPlayerId; empty: the plot is free
    std::string _ownerName;
    bool IsOwned() const { return !_ownerId.empty(); }
    bool IsOwner(const std::string& playerId) const { return IsSamePlayerId(_ownerId, playerId); }
    std::string ShownOwner() const { return _ownerName.empty() ? _ownerId : _ownerName; }
    int SellPrice() const { return _price / 2; }
    int GetSaveIndex() const;  // -1 if the id isn't a number

    // Returns true if the plot is bought at once. In a room it returns false: the room has to accept the new owner
    // first, and only then the coins are taken.
    bool TryBuy(const std::string& playerId, const std::string& playerName);
    bool TrySell(const std::string& playerId);
    bool TryBuyForCurrentPlayer();  // buys the plot, or sells it if the player owns it
    // Gives the plot back to its owner without payment. Returns false if another player has the plot in this room, or
    // if it has just stood here in another game of the same player. The caller must then load the plot again.
    Task<bool> RestoreOwner(std::string playerId, std::string playerName);
    bool IsTaken() const;  // another player has the plot in this room
    // Waits until nobody else has owned the plot for this many seconds.
    Task<> StaysFree(double seconds);
    void ClearOwner();
    bool CanBuy() const { return !IsOwned() && CanPayPrice(); }
    bool CanBuy(const std::string& playerId) const { return CanBuy() && !OwnsAnother(playerId); }
    bool CanBuild(const std::string& playerId) const { return IsOwner(playerId); }

    // Frees the local player's plots when he leaves for the menu.
    static void ReleaseOnlineOwnershipForCurrentPlayer();
    // Frees the plots of a player who has left the room.
    static void ReleaseOnlineOwnershipForPlayer(const Player& player);
    // Frees the plots of all players who have left. A new host calls it, as the previous one may have left with them.
    static void ReleaseOnlineOwnershipOfLeavers();

    // --- Ids of players ---
    static std::string GetCurrentPlayerId();
    static std::string GetPlayerId(const Player& player);
    static std::string GetCurrentPlayerName();
    static bool IsSamePlayerId(const std::string& one, const std::string& other);

    // --- The area and what it forbids (PlotArea.Rules.cpp) ---
    bool HasBuildArea() const;  // false while the map is being closed
    bool ContainsPosition(Vector3 point) const;
    bool IsNear(Vector3 point) const;                 // includes a margin, since houses may reach across the border
    Vector3 GetOutsidePosition(Vector3 point) const;  // a point outside the plot at the same height

    static bool AreThere() { return !activePlots->empty(); }
    static bool TryGetPlotAt(Vector3 point, PlotArea*& plot);
    static bool IsInsideAnyPlot(Vector3 point);
    static bool CanBuildAt(Vector3 point, const std::string& playerId);
    static bool IsPlayerProtectedAt(Vector3 point, const std::string& playerId);
    static bool IsBuildingProtectedFromErase(const GameObject& object);
    // Moves the position of a new character out of the plot. Returns false, with `outside` equal to `point`, if the
    // point isn't in a plot.
    static bool TryMovePositionOutsidePlot(Vector3 point, Vector3& outside);
    // Return true if the player can't build there, and say why. The version for an object also checks that its
    // colliders keep clear of the fence round the plots: at this pose for a template, otherwise where the object
    // stands.
    static bool TryGetBuildDeniedReason(Vector3 point, const std::string& playerId, std::string& reason);
    static bool TryGetBuildDeniedReason(const GameObject& object, const Pose& pose, const std::string& playerId,
                                        std::string& reason);

    void OnEnable() override;
    void Start() override;
    void Update() override;
    void OnDisable() override;
    void OnTriggerStay(Collider& other) override;
    void OnRoomProperties(const ValueTable& changed) override;

protected:
    // --- For plots that aren't paid for with coins ---
    virtual bool CanPayPrice() const;
    virtual bool TrySpendPrice(const std::string& playerId);  // on failure, the sign of the plot must say why
    virtual void RefundSellPrice(const std::string& playerId, int amount);
    virtual void OnBought(const std::string& /*playerId*/, const std::string& /*playerName*/) {}
    virtual void OnSold(const std::string& /*playerId*/, const std::string& /*playerName*/, int /*sellPrice*/) {}
    virtual void SaveState() {}

private:
    // A request to the room to make this player the owner. He hasn't paid yet.
    struct Claim {
        std::string playerId, playerName;
        double until = 0;  // real time from which the player may ask again; the request can still succeed later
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
    Room* SharedRoom() const;  // the room whose properties name the owner; null if the owner isn't shared
    std::string OwnerKey() const;
    std::string OwnerNameKey() const;
    void AskRoomFor(Room& room, const std::string& playerId, const std::string& playerName);
    void SyncOwnerFromRoomProperties();
    void WriteOwner(Room& room, const std::string& playerId, const std::string& playerName);
    void ClearOnlineOwnerIfCurrent(const std::string& playerId);
    void PublishOccupiedPlotArea(bool occupied) const;
    void ReleaseOnlineOwnership();
    void FreeInRoom(const std::string& leaver);

    static bool CrossesFence(const GameObject& object, const Pose& pose);

    std::optional<Claim> claim;
    // Real time until which the sign shows a message; 0: it shows the price or the owner.
    double _temporarySignUntil = 0;
    double _nextInteractionCheckTime = 0;
    bool _localPlayerInside = false;
    // Game time from which each actor may be pushed again.
    std::vector<std::pair<Ref<CombatActorBase>, double>> nextPushes;

    static inline Static<std::vector<Ref<PlotArea>>> activePlots;
};

}  // namespace game
