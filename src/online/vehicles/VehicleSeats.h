#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/net/RealtimeListener.h"

namespace game::TarnwickOnline {

// Who sits where in a vehicle. Offline the player has the number 0.
//
// In a room all seats are taken and left via the server, in one order for all devices: of two who ask at once each gets
// a seat of his own, and who asks waits for the answer.
class VehicleSeats : public Component, public RealtimeListener {
public:
    enum class SeatType { Driver, Passenger, Rifleman };
    struct SeatPreset {
        SeatType Type = SeatType::Driver;
        Ref<GameObject> View;  // the one who sits there; shown while the seat is taken
        bool block = false;    // nobody gets it
        int PlayerId = -1;     // of his avatar's network view; below 0: the seat is free
        int ActorNr = -1;      // his number in the room

        bool Available() const { return PlayerId < 0 && !block; }
    };

    std::vector<SeatPreset> _seats;  // in the order in which they are taken
    bool _replaceSeat = false;       // the only seat is there until the first one is glued on
    // To the player with this number, who has asked for a seat: he has one now, or there is none.
    Event<int> OnAnswer;

    // Null: there is none.
    const SeatPreset* GetLastSeat() const;  // the first one that can be taken
    const SeatPreset* GetPlayerSeat(int playerId) const;
    const SeatPreset* IsThisSeatIsFree(SeatType type) const;  // the first one of this kind without anybody on it
    const SeatPreset* SeatOf(int actorNr) const;              // in a room
    bool IsAnySeatAvailable() const { return GetLastSeat(); }
    bool IsAnyPlayerOnSeat() const { return !GetPlayersOnSeat().empty(); }
    std::vector<int> GetPlayersOnSeat() const;  // in the order of the seats

    void AddSeat(GameObject* seatView);                     // shows the one who sits there
    void TakeSeat(int playerId, int skinNum, int actorNr);  // in this skin; -1: as the seat shows him
    void LeaveSeat(int playerId);
    void LeaveSeatByActorNr(int actorNr);

    void Wake() override;
    void Start() override;
    void OnPlayerLeft(Player& player) override;

    // Each speaks for himself alone; the vehicle's owner and the host also free seats.
    void TakeOwnSeat(int playerId, int skinNum, int actorNr, const CallInfo& info);
    void LeaveOwnSeat(int playerId, const CallInfo& info);

    static MethodTable Methods();

private:
    void LeaveLeaversSeat(int actorNr);
    static void Dress(const SeatPreset& seat, int skinNum);
    void Clear(auto condition);
    Routine CheckSeats();  // frees those of players who are gone
};

}  // namespace game::TarnwickOnline
