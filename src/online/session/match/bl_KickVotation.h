#pragma once

#include <map>

#include "core/Singleton.h"
#include "engine/net/RealtimeListener.h"
#include "engine/net/RealtimeRecords.h"

namespace game::TarnwickOnline {

// Lets the players of a room vote on putting one of them out. The host counts, and whoever is host next goes on with
// his own counts. Whoever has asked in vain asks no more for a minute.
//
// All who come from one address have one voice, as they may be one player. The screen doesn't tell who they are.
class bl_KickVotation : public Singleton<bl_KickVotation>, public RealtimeListener {
public:
    enum class CallType { VoteStart, Vote, VoteEnd };

    bool IsOpen = false;  // a vote is running
    int YesCount = 0, NoCount = 0;

    void RequestKick(const Player* player);
    // The own player's vote, if he has one.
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

    int target = 0;             // his number
    int asker = 0;              // his voice
    int removedHost = 0;        // number of a host who was voted out: the next host has to remove him
    int AllVoters = 0;          // as many other voices were there at the beginning
    std::map<int, int> waited;  // the voices that have not answered yet, by the numbers of who may speak for them
    bool iHaveVoted = false;
    double openedAt = 0;                // real seconds
    bool ended = false;                 // this host has said so
    std::map<int, double> askedInVain;  // by voice: when the vote ended, in real seconds
};

}  // namespace game::TarnwickOnline
