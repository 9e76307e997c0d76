#pragma once

#include <map>

#include "core/Singleton.h"
#include "engine/net/RealtimeListener.h"
#include "engine/net/RealtimeRecords.h"

namespace game::TarnwickOnline {

// Lets the players of a room vote on removing one of them. The host counts the votes, and a new host goes on with the
// counts of his own device. A player whose request failed cannot ask again for a minute.
//
// All players behind one address have one vote together, called a voice here, as they may be one person. The screen
// doesn't tell who they are.
class bl_KickVotation : public Singleton<bl_KickVotation>, public RealtimeListener {
public:
    enum class CallType { VoteStart, Vote, VoteEnd };

    bool IsOpen = false;  // a vote is running
    int YesCount = 0, NoCount = 0;

    void RequestKick(const Player* player);
    // Whether this device's player can vote now.
    bool CanVote() const;
    void Vote(bool yes);

    void Wake() override;
    void Update() override;
    void OnPlayerLeft(Player& leaver) override;
    void OnHostSwitched(Player&) override { Count(); }

private:
    void OnEvent(const RoomEvent& event);
    void Open(const Player& player, const Player& by);
    void Close(bool kicked);
    void Count();
    bool MayAsk(const Player& player) const;

    int target = 0;             // number of the player who may be removed
    int asker = 0;              // voice of the player who asked for the vote
    int removedHost = 0;        // number of a host who was voted out: the next host has to remove him
    int AllVoters = 0;          // number of voices that could vote at the beginning
    std::map<int, int> waited;  // voices that have not answered yet, by the numbers of the players who may use them
    bool iHaveVoted = false;
    double openedAt = 0;                // real seconds
    bool ended = false;                 // this host has announced the end
    std::map<int, double> askedInVain;  // real seconds at which votes failed, by the voice that had asked for them
};

}  // namespace game::TarnwickOnline
