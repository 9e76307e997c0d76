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

// Players of one household have one vote together, or somebody with several windows could vote out whom he likes. In
// the host's household each has his own: the host can remove anybody without a vote.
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

// After each vote in vain those come first who haven't asked in vain themselves: else a few who ask in turn would keep
// everybody from voting them out. The others wait a little less than he does, whose clock is not theirs.
bool bl_KickVotation::MayAsk(const Player& player) const {
    constexpr double pause = 60, othersFirst = 10, tolerance = 5;
    const auto vain = askedInVain.find(VoiceOf(player));
    if (vain == askedInVain.end()) return true;
    double last = 0;
    for (const auto& [asker, endedAt] : askedInVain) last = std::max(last, endedAt);
    const double now = Time().RealNow() + (player.IsMe() ? 0 : tolerance);
    return now > vain->second + pause && now > last + othersFirst;
}

// --- The own player ---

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

// --- All devices ---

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
        if (*yes && YesCount == AllVoters / 2 + 1) Realtime().CurrentRoom()->VoteOut(target);  // the host may be a liar
        if (const auto window = bl_KickVotationUI::Instance()) window->Tally(YesCount, NoCount);
        Count();
    }
}

void bl_KickVotation::Open(const Player& player, const Player& by) {
    // In the household that opened the room each has his own vote, too, whoever is host now.
    constexpr int openersHousehold = 1;
    std::set<int> voices;
    waited.clear();
    for (const Player* each : Realtime().CurrentRoom()->Players())
        if (each != &player)
            voices.insert(waited[each->Number()] =
                              each->Household() == openersHousehold ? each->Number() : VoiceOf(*each));
    if (voices.size() < 2) {  // one alone puts nobody out
        if (by.IsMe()) TellPlayer("Those who could vote share one address, and so one vote");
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

// When their target leaves they go on: he could be back at once.
void bl_KickVotation::OnPlayerLeft(Player& leaver) {
    if (leaver.Number() == removedHost) bl_RealtimeNetwork::KickPlayer(removedHost);
    waited.erase(leaver.Number());
    Count();
}

// --- The host ---

constexpr double longest = 30;  // seconds

// A host who has come in the middle knows nothing of the vote, and ends none.
void bl_KickVotation::Update() {
    constexpr double patience = 5;
    const double open = Time().RealNow() - openedAt;
    if (IsOpen && open > longest + patience)
        Close(false);
    else if (IsOpen && open > longest)
        Count();
}

// More than half of them have to agree. Without that it is over when nobody is left to answer, or it takes too long.
void bl_KickVotation::Count() {
    if (!IsOpen || ended || !Realtime().IsHost()) return;
    const bool removed = YesCount > AllVoters / 2;
    if (!removed && !waited.empty() && Time().RealNow() <= openedAt + longest) return;
    ended = true;
    SendVote({{"type", CallType::VoteEnd}, {"kick", removed}});
    if (removed) bl_RealtimeNetwork::KickPlayer(target);
}

}  // namespace game::TarnwickOnline
