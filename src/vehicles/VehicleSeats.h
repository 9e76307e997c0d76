#pragma once

#include <cmath>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/net/RealtimeListener.h"

namespace game::TarnwickOnline {

enum class SeatType { Driver, Passenger, Rifleman };

// The seats of a vehicle and the players in them.
//
// In a room the requests to take and leave seats reach all devices in the same order. So everybody agrees who gets the
// last seat, and a player who asks for one has to wait for OnAnswer.
class VehicleSeats : public Component, public RealtimeListener {
public:
    using SeatType = TarnwickOnline::SeatType;
    struct SeatPreset {
        SeatType Type = SeatType::Driver;
        Ref<GameObject> View = {};  // the figure in the seat, shown while it is taken
        bool block = false;         // nobody can take the seat
        int PlayerId = -1;     // id of the network view of the player's avatar, 0 offline; negative: the seat is free
        int ActorNr = -1;      // the player's number in the room
        int Skin = -1;         // of the player's figure; -1: the figure's own
        double Since = 0;      // server time at which the player took it
        bool awaited = false;  // the part with this seat is not built yet; the player in it is not seen

        bool Available() const { return PlayerId < 0 && !block; }
    };

    std::vector<SeatPreset> _seats;  // in the order in which they are taken
    bool _replaceSeat = false;       // the first call of AddSeat replaces the vehicle's only seat, if that is free
    // The request of the player with this PlayerId was handled: GetPlayerSeat says whether he has got a seat.
    Event<int> OnAnswer;

    // The next functions return null if there is no such seat.
    const SeatPreset* GetLastSeat() const;  // the first free one, despite its name
    const SeatPreset* GetPlayerSeat(int playerId) const;
    const SeatPreset* IsThisSeatIsFree(SeatType type) const;  // the first of this type that nobody sits in
    const SeatPreset* SeatOf(int actorNr) const;              // by the player's number in the room
    bool IsAnySeatAvailable() const { return GetLastSeat(); }
    bool IsAnyPlayerOnSeat() const { return !GetPlayersOnSeat().empty(); }
    std::vector<int> GetPlayersOnSeat() const;  // in the order of the seats

    // `seatView`: the figure in the seat. `since`: server time at which it was glued on, which may be long ago for a
    // player who has just joined.
    void AddSeat(GameObject* seatView, double since = INFINITY);
    // Removes the seat whose figure belongs to `part`, which is taken off the vehicle. A player who sits in it gets
    // out.
    void RemoveSeatOf(const GameObject& part);
    // `skinNum`: skin of the figure in the seat; -1: its own. `since`: server time.
    void TakeSeat(int playerId, int skinNum, int actorNr, double since = 0);
    void LeaveSeat(int playerId);
    void LeaveSeatByActorNr(int actorNr);

    void Wake() override;
    void Start() override;
    void OnPlayerLeft(Player& player) override;

    // Devices call these on each other. A player can only take and leave a seat for himself; the vehicle's controller
    // and the host also clear the seats of players who are gone.
    void TakeOwnSeat(int playerId, int skinNum, int actorNr, const CallInfo& info);
    void LeaveOwnSeat(int playerId, const CallInfo& info);

    static MethodTable Methods();

private:
    SeatPreset replaced;  // the vehicle's own seat: comes back when the last one that replaces it is removed

    void FreeSeatOfLeaver(int actorNr);
    static void Show(const SeatPreset& seat);
    void Hide(const SeatPreset& seat) const;
    void Clear(auto condition);
    Routine CheckSeats();  // frees the seats of players who are gone
    void LeaveOutdatedSeats();
};

}  // namespace game::TarnwickOnline
