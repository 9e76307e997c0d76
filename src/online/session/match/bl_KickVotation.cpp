#include "online/session/match/bl_KickVotation.h"

#include <algorithm>
#include <set>

#include "core/TellPlayer.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_RealtimeNetwork.h"
#include "online/session/match/bl_KickVotationUI.h"

namespace game::TarnwickOnline {

// The voice with which a player votes. Players of one household share one: otherwise somebody with several windows
// could vote out anybody. In the host's household each player has his own, as the host can remove anybody without a
// vote.
static int VoiceOf(const Player& player) {
    const bool livesWithHost = player.Household() == Realtime().CurrentRoom()->Host().Household();
    return livesWithHost ? player.Number() : player.Household();
}

static void SendVote(const ValueTable& data) {
    bl_RealtimeNetwork::SendDataOverNetwork(PropertiesKeys::VoteEvent, data);
}

void bl_KickVotation::Wake() {
    Realtime().Receive(PropertiesKeys::VoteEvent, Caller::Anybody, *this, &bl_KickVotation::OnEvent);
}

// After a failed vote, players who have not failed themselves may ask first: otherwise a few who ask in turn could keep
// the others from voting them out. For other players the pause is a little shorter here, as their clocks differ.
bool bl_KickVotation::MayAsk(const Player& player) const {
    constexpr double pause = 60, othersFirst = 10, tolerance = 5;
    const auto vain = askedInVain.find(VoiceOf(player));
    if (vain == askedInVain.end()) return true;
    double last = 0;
    for (const auto& [asker, endedAt] : askedInVain) last = std::max(last, endedAt);
    const double now = Time().RealNow() + (player.IsMe() ? 0 : tolerance);
    return now > vain->second + pause && now > last + othersFirst;
}

// --- This device's player ---

void bl_KickVotation::RequestKick(const Player* player) {
    const Room* room = Realtime().CurrentRoom();
    if (!player || !room || IsOpen) return;
    if (room->PlayerCount() <= 2) {
        Log::Info("there are not enough players.");
        return TellPlayer("It takes three players to vote somebody out");
    }
    if (player->IsMe()) return Log::Info("You can not send a vote for yourself.");
    if (!MayAsk(Realtime().Me())) return TellPlayer("Wait a minute before you ask again");
    SendVote({{"type", CallType::VoteStart}, {"player", *player}, {"by", Realtime().Me()}});
}

bool bl_KickVotation::CanVote() const { return IsOpen && !iHaveVoted && waited.contains(Realtime().Me().Number()); }

void bl_KickVotation::Vote(bool yes) {
    if (!CanVote()) return;
    iHaveVoted = true;
    SendVote({{"type", CallType::Vote}, {"vote", yes}});
    if (const auto window = bl_KickVotationUI::Instance()) window->OnVoted(yes);
}

// --- On all devices ---

void bl_KickVotation::OnEvent(const RoomEvent& event) {
    const Room* room = Realtime().CurrentRoom();
    const Player* sender = room ? room->Find(event.sender) : nullptr;
    const auto data = event.data.To<ValueTable>();
    const Value* type = data ? data->Find("type") : nullptr;
    const auto call = type ? type->To<CallType>() : std::nullopt;
    if (!sender || !call) return;
    if (*call == CallType::VoteStart) {
        const Player* player = data->Get<Player*>("player");
        if (!IsOpen && player && player != sender && MayAsk(*sender)) Open(*player, *sender);
    } else if (*call == CallType::VoteEnd) {
        if (IsOpen && sender->IsHost()) Close(data->Get<bool>("kick"));
    } else if (const auto yes = data->Find("vote") ? data->Find("vote")->To<bool>() : std::nullopt;
               *call == CallType::Vote && yes && IsOpen && waited.contains(event.sender)) {
        std::erase_if(waited, [voice = waited[event.sender]](auto& each) { return each.second == voice; });
        ++(*yes ? YesCount : NoCount);
        // Each device tells the server itself, as the host may lie.
        if (*yes && YesCount == AllVoters / 2 + 1) Realtime().CurrentRoom()->VoteOut(target);
        if (const auto window = bl_KickVotationUI::Instance()) window->Tally(YesCount, NoCount);
        Count();
    }
}

void bl_KickVotation::Open(const Player& player, const Player& by) {
    // In the household that opened the room each player has a voice of his own, too, whoever is host now.
    constexpr int openersHousehold = 1;
    std::set<int> voices;
    waited.clear();
    for (const Player* each : Realtime().CurrentRoom()->Players())
        if (each != &player)
            voices.insert(waited[each->Number()] =
                              each->Household() == openersHousehold ? each->Number() : VoiceOf(*each));
    if (voices.size() < 2) {  // one voice alone removes nobody
        if (by.IsMe()) TellPlayer("All who could vote play from one network, which has only one vote");
        return;
    }
    AllVoters = int(voices.size());
    target = player.Number();
    asker = VoiceOf(by);
    YesCount = NoCount = 0;
    iHaveVoted = ended = false;
    openedAt = Time().RealNow();
    IsOpen = true;
    if (const auto window = bl_KickVotationUI::Instance()) window->Open(player, by);
}

void bl_KickVotation::Close(bool kicked) {
    const Room* room = Realtime().CurrentRoom();
    const Player* player = room ? room->Find(target) : nullptr;
    if (!kicked) askedInVain[asker] = Time().RealNow();
    removedHost = kicked && player && player->IsHost() ? target : 0;
    IsOpen = false;
    target = 0;
    if (const auto window = bl_KickVotationUI::Instance()) window->Result(kicked);
}

// The vote goes on when the player leaves whom it is about, as he could be back at once.
void bl_KickVotation::OnPlayerLeft(Player& leaver) {
    if (leaver.Number() == removedHost) bl_RealtimeNetwork::KickPlayer(removedHost);
    waited.erase(leaver.Number());
    Count();
}

// --- The host ---

constexpr double longest = 30;  // seconds

// Ends a vote that no host has ended: a host who joined during the vote knows nothing of it.
void bl_KickVotation::Update() {
    constexpr double patience = 5;
    const double open = Time().RealNow() - openedAt;
    if (IsOpen && open > longest + patience)
        Close(false);
    else if (IsOpen && open > longest)
        Count();
}

// A player is removed if more than half of all voices agree. Otherwise the vote ends when nobody is left to answer, or
// when it takes too long.
void bl_KickVotation::Count() {
    if (!IsOpen || ended || !Realtime().IsHost()) return;
    const bool removed = YesCount > AllVoters / 2;
    if (!removed && !waited.empty() && Time().RealNow() <= openedAt + longest) return;
    ended = true;
    SendVote({{"type", CallType::VoteEnd}, {"kick", removed}});
    if (removed) bl_RealtimeNetwork::KickPlayer(target);
}

}  // namespace game::TarnwickOnline
