#include "room_server/Room.h"

#include <algorithm>
#include <utility>

#include "engine/net/Player.h"
#include "engine/net/RoomRights.h"
#include "room_server/RoomHost.h"

namespace room_server {

using namespace engine;
using protocol::FromRoom;
using protocol::IsOfScene;
using protocol::RoomKey;
using protocol::ToRoom;

namespace {

constexpr double listCost = 1.0 / 16;        // cost of going through a list, in messages for each entry
constexpr double searchCost = 1.0 / 256;     // cost of comparing two keys, in messages
constexpr double momentSeconds = 0.1;        // time for which the room's bytes a second are shared out
constexpr size_t alwaysHeard = 4 * 1024;     // bytes that an address may always send in this time
constexpr double measureSeconds = 1;         // time over which the rate of each player is measured
constexpr double lineSeconds = 10;           // time after which the ping of a player is known well enough
constexpr double loud = 1.0 / 16;            // part of the room's bytes a second that makes a player a loud one
constexpr double surelyHeard = 0.5;          // part of his share that a player is told: two packets may come at once
constexpr size_t usualMembers = 16;          // players to whom a message goes at no extra cost
constexpr size_t mostStreamed = 4000;        // views of scenes whose state one player may send
constexpr double underWaySeconds = 2;        // time in which calls of the former owner still count: see ControllerOf
constexpr double removalSeconds = 2;         // time to leave, for a player whom the host removes
constexpr double barredSeconds = 300;        // time for which nobody new may come from a voted-out player's address
constexpr double longestVote = 60;           // seconds after leaving in which a player can still be voted out
constexpr double doubtSeconds = 3;           // silence after which a client may be gone: it sends a ping every second
constexpr double deadSeconds = 2;            // silence after which a client is gone if its player has come back
constexpr size_t replayBytes = 16 * 1024;    // bytes of kept messages in one packet, about
constexpr size_t surelyReadable = 4 * 1024;  // bytes of properties that cannot hold too many values
constexpr size_t mostRights = 4 * 1024;      // bytes of a room's rights: each change of a property is compared with all
constexpr size_t mostAway = 16;              // entries of RoomRights::away: each is looked up for every player

// Players read the texts of refusals with the code TooMuch.
constexpr const char* tooFull = "This room is full. Remove some of your things before you place more";

bool IsEmptyText(const Value* value) {
    const auto* text = value ? value->If<std::string>() : nullptr;
    return !value || value->IsNothing() || (text && text->empty());
}

// A missing property equals an empty text.
bool Stands(const ValueTable& properties, const ValueTable& expected) {
    return std::all_of(expected.begin(), expected.end(), [&](auto& entry) {
        const Value* now = properties.Find(entry.first);
        return (now && *now == entry.second) || (IsEmptyText(now) && IsEmptyText(&entry.second));
    });
}

void CheckServiceProperties(const ValueTable& changes) {
    for (auto& [key, value] : changes) {
        const auto* known = key.If<uint8_t>();
        if (!known) continue;
        bool fits = true;
        switch (RoomKey(*known)) {
            case RoomKey::Capacity: fits = value.To<uint8_t>().has_value(); break;
            case RoomKey::Open:
            case RoomKey::Visible: fits = value.Is<bool>(); break;
            case RoomKey::LobbyKeys: fits = value.Is<ValueList>(); break;
            case RoomKey::Kind: break;  // only counts while the room is made
        }
        if (!fits) throw MalformedMessage("a setting of the room is of the wrong kind");
    }
}

bool IsServiceKey(const Value& key) {
    const auto* number = key.If<uint8_t>();
    return number && *number >= RoomKey::Capacity && *number <= RoomKey::LobbyKeys;
}

bool FitsTable(const ValueTable& table, int mostBytes, int mostEntries) {
    const size_t size = SizeOf(table);
    if (table.Size() > size_t(mostEntries) || size > size_t(mostBytes)) return false;
    if (size <= surelyReadable) return true;
    WireWriter written;
    written.Write(table);
    try {
        WireReader(written.bytes).Table();  // as the clients will
        return true;
    } catch (const MalformedMessage&) {
        return false;
    }
}

// A long nickname would cover the screens of all others.
bool HasShortNickname(const ValueTable& ofPlayer) {
    return ofPlayer.Get<std::string>(Player::nicknameKey).size() <= protocol::longestName;
}

bool FitsLobby(const ValueList& keys, const Limits& limits) {
    WireWriter written;
    written.Write(keys);
    return keys.size() <= size_t(limits.lobbyKeys) && written.bytes.size() <= size_t(limits.lobbyBytes);
}

}  // namespace

bool Member::CatchUp(WireWriter& packet) { return room && room->Replay(*this, packet); }
bool Member::MustLeave() const { return mayStayUntil < forGood; }
void Member::Said(size_t bytes) {
    said += bytes;
    if (room) room->Hear(*this, bytes);
}
bool Member::MustLetOthersSpeak() { return room && room->HasSaidEnough(*this); }

bool Room::Fits(const RoomOptions& options, const Limits& limits) {
    WireWriter rights;
    if (options.rights) WriteRights(rights, *options.rights);
    return FitsTable(options.properties, limits.propertyBytes, limits.properties) &&
           FitsLobby(options.lobbyKeys, limits) && rights.bytes.size() <= mostRights &&
           (!options.rights || options.rights->away.size() <= mostAway);
}

bool Room::FitsPlayer(const ValueTable& properties, const Limits& limits) {
    return HasShortNickname(properties) && FitsTable(properties, limits.playerPropertyBytes, limits.properties);
}

Room::Room(RoomHost& host, const Ticket& ticket)
    : host(host),
      name(ticket.room),
      id(ticket.roomId),
      openedBy(ticket.key),
      rights(ticket.options.rights.value_or(RoomRights())),
      properties(ticket.options.properties),
      propertyShares(host.settings.limits),
      said(size_t(host.settings.limits.roomBytesPerSecond * momentSeconds), 2),
      kept(host.settings.limits.storedBytes, host.common.stored),
      objects(host.settings.limits.objects) {
    const RoomOptions& options = ticket.options;
    properties.Set(uint8_t(RoomKey::Capacity), options.capacity);
    properties.Set(uint8_t(RoomKey::Open), options.open);
    properties.Set(uint8_t(RoomKey::Visible), options.visible);
    properties.Set(uint8_t(RoomKey::LobbyKeys), ValueList(options.lobbyKeys));
    for (auto& right : rights.ofHost)
        if (const auto pair = right.To<std::vector<std::string>>(); pair && pair->size() == 2)
            ofOwners.emplace_back(pair->front(), pair->back());
}

bool Room::IsFull() const {
    const int capacity = Setting<int>(RoomKey::Capacity);
    return capacity > 0 && int(members.size()) >= capacity;
}

// All players send each newcomer the state of their things, so there must not be too many at once.
bool Room::TakesNewcomer(uint32_t address) {
    const auto& limits = host.settings.limits;
    Budget& budget = newcomers[address];
    budget.Refill(host.Now(), limits.newcomersPerSecond, limits.newcomersAtOnce);
    if (!budget.Has(1)) return false;
    budget.Take(1);
    return true;
}

// Does not count the player who opened the room: he takes nobody's place.
int Room::PlayersAt(uint32_t address) const {
    return int(std::count_if(members.begin(), members.end(), [&](const Member* member) {
        return member->From().address == address && !member->MustLeave() && member->key != openedBy;
    }));
}

bool Room::IsBarred(const Member& newcomer) const {
    const uint32_t address = newcomer.From().address;
    const auto barrier = barriers.find(address);
    return barrier != barriers.end() && host.Now() < barrier->second.until &&
           PlayersAt(address) >= barrier->second.most && (newcomer.key != openedBy || barrier->second.isCertain);
}

bool Room::HasSilentMember(uint32_t address) const {
    return std::any_of(members.begin(), members.end(), [&](const Member* member) {
        return member->From().address == address && host.Now() > member->heardAt + doubtSeconds;
    });
}

bool Room::AcceptsPlayers() const { return Setting<bool>(RoomKey::Open) && lastNumber < protocol::mostPlayerNumbers; }

RoomSummary Room::Summary() const {
    RoomSummary summary;
    summary.room = name;
    summary.id = id;
    summary.players = int(members.size());
    summary.capacity = Setting<int>(RoomKey::Capacity);
    summary.open = AcceptsPlayers();
    summary.visible = Setting<bool>(RoomKey::Visible);
    WireWriter shown;
    for (auto& key : Setting<ValueList>(RoomKey::LobbyKeys)) {
        const Value* value = properties.Find(key);
        if (!value) continue;
        const size_t before = shown.bytes.size();
        shown.Write(key);
        shown.Write(*value);
        if (shown.bytes.size() <= size_t(host.settings.limits.lobbyBytes))
            summary.shown.Set(key, *value);
        else
            shown.bytes.resize(before);
    }
    return summary;
}

// --- Players ---

void Room::Enter(Member& member) {
    member.room = this;
    member.number = ++lastNumber;
    member.enteredAt = member.heardAt = host.Now();
    if (members.empty()) hostNumber = member.number;
    Recognise(member);

    auto write = [&](const Member& player) {
        out.Whole(player.number);
        out.Text(player.userId);
        out.Write(player.properties);
        out.Whole(player.household);
        out.Whole(int64_t(player.formerNumbers.size()));
        for (const int number : player.formerNumbers) out.Whole(number);
    };
    out.bytes = {uint8_t(FromRoom::PlayerEntered)};
    write(member);
    SendToAll(out);
    members.push_back(&member);

    for (Member* player : members) {
        out.bytes = {uint8_t(FromRoom::Present)};
        write(*player);
        member.Send(out);
    }
    out.bytes = {uint8_t(FromRoom::Entered)};
    out.Whole(member.number);
    out.Whole(hostNumber);
    out.Count(changes);
    out.Text(name.substr(name.rfind('\n') + 1));
    out.Write(properties);
    member.Send(out);
    member.replayedUpTo = kept.Last();
    member.BeginCatchingUp();
    host.changed.insert(name);
}

void Room::Recognise(Member& newcomer) {
    newcomer.household = households.try_emplace(newcomer.From().address, newcomer.number).first->second;
    const auto compare = [&](int number, const std::string& key) {
        if (key == newcomer.key && newcomer.formerNumbers.size() < protocol::mostFormerNumbers)
            newcomer.formerNumbers.push_back(number);
    };
    for (auto& [number, key] : keys) compare(number, key);
    for (const Member* member : members)
        compare(member->number, member->key);  // a player's old connection may still be open
}

// A second game of the same player that still runs, such as in another window, is not silent and stays.
void Room::DropReplaced() {
    for (Member* dead : members) {
        const double since = dead->SilentSince();
        if (host.Now() <= since + deadSeconds) continue;
        const bool isBack = std::ranges::any_of(members, [&](const Member* member) {
            return member != dead && member->key == dead->key && member->enteredAt >= since;
        });
        if (!isBack) continue;
        dead->mayStayUntil = host.Now();
        dead->whyNotLonger = "its player is back";
    }
}

bool Room::Replay(Member& member, WireWriter& packet) const {
    while (packet.bytes.size() < replayBytes) {
        const auto* next = kept.Next(member.replayed, member.replayedUpTo);
        if (!next) return false;
        packet.Frame(next->content);
    }
    return true;
}

void Room::Leave(Member& member) {
    std::erase(members, &member);
    if (members.empty()) return;
    std::erase_if(leavers, [&](const Leaver& each) { return host.Now() > each.leftAt + longestVote; });
    leavers.push_back({member.number, member.From().address, host.Now()});
    keys[member.number] = member.key;
    std::unordered_set<int> creators{1};
    for (auto& [id, view] : views) creators.insert(view.creator);
    std::erase_if(keys, [&](auto& each) { return !creators.contains(each.first); });
    if (member.number == hostNumber) hostNumber = members.front()->number;
    out.bytes = {uint8_t(FromRoom::PlayerLeft)};
    out.Whole(member.number);
    out.Whole(hostNumber);
    SendToAll(out);
    host.changed.insert(name);
}

Member* Room::Find(int number) const {
    for (Member* member : members)
        if (member->number == number) return member;
    return nullptr;
}

void Room::SetHost(Member& from, WireReader& message) {
    const int number = message.Int(1, INT32_MAX);
    if (from.number != hostNumber) return Refuse(from, RealtimeError::NotAllowed, "Only the host names another host");
    if (!Find(number) || number == hostNumber) return;
    hostNumber = number;
    out.bytes = {uint8_t(FromRoom::HostSwitched)};
    out.Whole(number);
    SendToAll(out);
}

void Room::Remove(Member& from, WireReader& message) {
    const int number = message.Int(1, INT32_MAX);
    const bool isVotedOut = !message.AtEnd() && message.Byte();
    if (isVotedOut) from.votedOut = number;
    const bool isCertain = isVotedOut && HaveVotedOut(number);
    if (from.number != hostNumber && !isCertain) {
        if (!isVotedOut) Refuse(from, RealtimeError::NotAllowed, "Only the host removes somebody");
        return;
    }
    if (number == from.number) return;
    if (isVotedOut)
        Bar(number, isCertain);
    else if (Member* player = Find(number))
        Dismiss(*player);
}

void Room::Dismiss(Member& player) {
    player.mayStayUntil = std::min(player.mayStayUntil, host.Now() + removalSeconds);
    player.whyNotLonger = "the host removed it";
}

// Whether more than half of the others, and at least two, want it. Each household has one vote, but in the household of
// the player who opened the room, each player has one.
bool Room::HaveVotedOut(int player) const {
    constexpr int opener = 1;
    std::set<int> voices, agreed;
    for (const Member* member : members) {
        if (member->number == player) continue;
        const int voice = member->household == opener ? member->number : member->household;
        voices.insert(voice);
        if (member->votedOut == player) agreed.insert(voice);
    }
    return agreed.size() > std::max<size_t>(1, voices.size() / 2);
}

// If the player has left before the vote was over, those who have come from his address since then have to go, too:
// most likely one of them is he.
void Room::Bar(int player, bool isCertain) {
    const Member* present = Find(player);
    const auto leaver =
        std::find_if(leavers.begin(), leavers.end(), [=](const Leaver& each) { return each.number == player; });
    if (!present && leaver == leavers.end()) return;
    const uint32_t address = present ? present->From().address : leaver->address;
    for (Member* each : members) {
        const bool isBack = !present && each->From().address == address && each->enteredAt >= leaver->leftAt;
        if (each != present && (!isBack || each->number == hostNumber)) continue;
        each->farewell = protocol::votedOut;
        Dismiss(*each);
    }
    std::erase_if(barriers, [this](auto& barrier) { return host.Now() >= barrier.second.until; });
    barriers[address] = {PlayersAt(address), host.Now() + barredSeconds, isCertain};
}

// --- Messages ---

void Room::Hear(Member& member, size_t bytes) {
    member.heardAt = host.Now();
    said.Add(member.From().address, int64_t(bytes));
}

bool Room::HasSaidEnough(const Member& member) {
    if (host.Now() >= momentEnds) {
        said.Clear();
        momentEnds = host.Now() + momentSeconds;
    }
    const uint32_t address = member.From().address;
    return said.TakenBy(address) > alwaysHeard && !said.Allows(address, 1);
}

// Players who send little get what they need. The others share the rest equally, so that the answer does not depend on
// how much another one uses at the moment.
size_t Room::MaySay(const Member& member) {
    if (host.Now() >= measuredAt + measureSeconds) {
        for (Member* each : members)
            each->saysPerSecond = double(std::exchange(each->said, 0)) / (host.Now() - measuredAt);
        measuredAt = host.Now();
    }
    const auto& limits = host.settings.limits;
    const double heard = limits.roomBytesPerSecond;
    double quiet = 0;
    int loudHere = 1;
    std::vector<uint32_t> loudAddresses;
    for (const Member* each : members) {
        if (each == &member) continue;
        const uint32_t address = each->From().address;
        if (each->saysPerSecond < loud * heard)
            quiet += each->saysPerSecond;
        else if (address == member.From().address)
            ++loudHere;
        else if (std::find(loudAddresses.begin(), loudAddresses.end(), address) == loudAddresses.end())
            loudAddresses.push_back(address);
    }
    const double ofRoom = std::max(alwaysHeard / momentSeconds, (heard - quiet) / double(loudAddresses.size() + 2));
    const double ofAddress = std::min(ofRoom, double(limits.busyClientsPerAddress) * limits.bytesPerSecond);
    return size_t(surelyHeard * std::min(double(limits.bytesPerSecond), ofAddress / loudHere));
}

void Room::Receive(Member& from, WireReader& message, bool reliable) {
    const auto kind = ToRoom(message.Byte());
    if (!reliable && kind != ToRoom::Event && kind != ToRoom::Stream)
        throw MalformedMessage("a message came over the unreliable channel");
    request = 0;
    if (members.size() > usualMembers) host.Charge(from, double(members.size()) / usualMembers);
    switch (kind) {
        case ToRoom::Ping:
            out.bytes = {uint8_t(FromRoom::Pong)};
            out.Double(message.Double());
            out.Count(MaySay(from));
            return from.Send(out);
        case ToRoom::Event: return PassEvent(from, message, reliable);
        case ToRoom::Call: return PassCall(from, message);
        case ToRoom::Stream: return PassStream(from, message, reliable);
        case ToRoom::Instantiate: return Instantiate(from, message);
        case ToRoom::Destroy: return Destroy(from, message);
        case ToRoom::DestroyOf: return DestroyOf(from, message);
        case ToRoom::Own: return Own(from, message);
        case ToRoom::Lock: return Lock(from, message);
        case ToRoom::NoteOwner: return NoteOwner(from, message);
        case ToRoom::ForgetCalls: return ForgetCalls(from);
        case ToRoom::RoomProperties: return SetRoomProperties(from, message);
        case ToRoom::PlayerProperties: return SetPlayerProperties(from, message);
        case ToRoom::SetHost: return SetHost(from, message);
        case ToRoom::Remove: return Remove(from, message);
        case ToRoom::Chat: return Chat(from, message);
        case ToRoom::Enter: break;
    }
    throw MalformedMessage("a message does not belong here");
}

void Room::Refuse(Member& member, int code, std::string_view text) {
    out.bytes = {uint8_t(FromRoom::Refused)};
    out.Whole(code);
    out.Text(text);
    if (request) out.Count(request);
    member.Send(out);
}

Room::Receivers Room::ReadReceivers(WireReader& message) const {
    Receivers receivers{message.Byte(), {}, {}};
    if ((receivers.flags & protocol::GroupMask) == protocol::ToListed) {
        receivers.listed.resize(message.Int(0, protocol::mostListed));
        for (int& number : receivers.listed) number = message.Int(0, INT32_MAX);
    }
    if (receivers.flags & protocol::LatestOnly) receivers.about = message.Text();
    if (receivers.about.size() > protocol::longestName) throw MalformedMessage("a name is too long");
    return receivers;
}

void Room::Send(const Member& from, const Receivers& receivers, const WireWriter& message, bool reliable) {
    switch (receivers.flags & protocol::GroupMask) {
        case protocol::ToAll: return SendToAll(message, nullptr, reliable);
        case protocol::ToOthers: return SendToAll(message, &from, reliable);
        case protocol::ToHost: return Find(hostNumber)->Send(message, reliable);
        case protocol::ToListed:
            for (Member* member : members)
                if (std::find(receivers.listed.begin(), receivers.listed.end(), member->number) !=
                    receivers.listed.end())
                    member->Send(message, reliable);
    }
}

void Room::SendToAll(const WireWriter& message, const Member* except, bool reliable) {
    for (Member* member : members)
        if (member != except) member->Send(message, reliable);
}

void Room::PassEvent(Member& from, WireReader& message, bool reliable) {
    const Receivers receivers = ReadReceivers(message);
    out.bytes = {uint8_t(FromRoom::Event), message.Byte()};
    out.Whole(from.number);
    out.Raw(message.Rest());
    Send(from, receivers, out, reliable);
}

void Room::Chat(Member& from, WireReader& message) {
    const auto& limits = host.settings.limits;
    from.texts.Refill(host.Now(), limits.textsPerSecond, limits.textsAtOnce);
    if (!from.texts.Has(1))
        return Refuse(from, RealtimeError::TooMuch, "You write faster than the others can read. Wait a moment");
    from.texts.Take(1);
    const std::string text = message.Text(protocol::longestText);
    out.bytes = {uint8_t(FromRoom::Chat)};
    out.Whole(from.number);
    out.Text(text);
    SendToAll(out);
}

void Room::PassStream(Member& from, WireReader& message, bool reliable) {
    const auto whole = message.Rest();
    message.Double();
    const int view = message.Int(1, INT32_MAX);
    if (!IsOfScene(view) && !views.contains(view)) return;  // destroyed meanwhile
    // The number of these views is limited: clients keep the states of those whose scene is not loaded yet.
    if (IsOfScene(view)) {
        const auto place = std::ranges::lower_bound(from.streamed, view);
        if (place == from.streamed.end() || *place != view) {
            if (from.streamed.size() >= mostStreamed) return;
            from.streamed.insert(place, view);
        }
    }
    out.bytes = {uint8_t(FromRoom::Stream)};
    out.Whole(from.number);
    out.Raw(whole);
    SendToAll(out, &from, reliable);
}

void Room::PassCall(Member& from, WireReader& message) {
    Receivers receivers = ReadReceivers(message);
    const uint64_t seen = message.Count();
    const int view = message.Int(1, INT32_MAX);
    if (!IsOfScene(view) && !views.contains(view)) return;  // destroyed meanwhile
    const auto call = message.Rest();
    const std::string method = message.Text(protocol::longestName);
    message.AllowValues(protocol::mostCallValues);
    const WireReader arguments = message;
    message.SkipList();
    const uint8_t flags = FlagsOf(from, view, seen);
    if (!flags && IsRemoval(method, arguments) && !MayTakeMore(from)) return;
    out.bytes = {uint8_t(FromRoom::Call), flags};
    out.Whole(view);
    out.Whole(from.number);
    out.Raw(call);
    if (receivers.flags & protocol::Buffered) {
        const std::string key = receivers.flags & protocol::LatestOnly
                                    ? std::to_string(view) + ":" + receivers.about + ":" + method
                                    : std::string();
        // Later joiners are told when the call was sent, and that it is a replay.
        WireWriter replay;
        replay.bytes = {uint8_t(FromRoom::Call), uint8_t(out.bytes[1] | protocol::Replayed)};
        replay.Double(host.Now());
        replay.Raw(std::span(out.bytes).subspan(2));
        if (!Keep(from, KeptMessages::Call, view, replay.bytes, key, flags)) return;
    }
    // The sender of a plain call to all has run it already.
    const int group = receivers.flags & protocol::GroupMask;
    if (group == protocol::ToAll && !(receivers.flags & protocol::ViaServer)) receivers.flags |= protocol::ToOthers;
    Send(from, receivers, out, true);
}

// --- Objects ---

int Room::ControllerOf(int view, uint64_t changesSeen) const {
    const auto entry = views.find(view);
    if (entry == views.end()) return hostNumber;
    const View& known = entry->second;
    const bool mayNotHaveHeard =
        changesSeen < known.changedAt && !known.wasGivenAway && host.Now() < known.changedTime + underWaySeconds;
    // The host controls the objects of players who have left.
    for (const int player : {known.controller, mayNotHaveHeard ? known.ownerBefore : known.owner})
        if (player && Find(player)) return player;
    return hostNumber;
}

// The sender's rights. Both the newest controller of the view and the one whom the sender still knows count.
uint8_t Room::FlagsOf(const Member& sender, int view, uint64_t changesSeen) const {
    const bool hasIt = sender.number == ControllerOf(view) || sender.number == ControllerOf(view, changesSeen);
    return (sender.number == hostNumber ? protocol::FromHost : 0) | (hasIt ? protocol::FromOwner : 0);
}

void Room::Instantiate(Member& from, WireReader& message) {
    const auto whole = message.Rest();
    const int first = message.Int(1, INT32_MAX), together = message.Int(1, protocol::viewsPerObject);
    const uint8_t placing = message.Byte();
    if (first / protocol::viewsPerPlayer != from.number ||
        (first + together - 1) / protocol::viewsPerPlayer != from.number)
        throw MalformedMessage("it uses the view ids of another player");
    for (int view = first; view < first + together; ++view)
        if (views.contains(view)) return Refuse(from, RealtimeError::TooMuch, "An older object has this id");
    const auto& limits = host.settings.limits;
    Origin& origin = from.From();
    origin.objects.Refill(host.Now(), limits.objectsPerSecond, limits.objectsAtOnce);
    // Things leave some space for the bodies of players: the others can't see a player whose body was refused. They
    // also leave some for calls, as the call that tells what a thing is comes after the thing.
    const bool isBody = placing == protocol::Fixed;
    const int spare = isBody ? 0 : limits.objects / 100, spareBytes = isBody ? 0 : limits.storedBytes / 100;
    // The sender has built the object already: it must not stand on that device alone.
    const auto takeBack = [&] {
        if (isBody) return;
        out.bytes = {uint8_t(FromRoom::Destroyed)};
        out.Whole(1);
        out.Whole(first);
        from.Send(out);
    };
    if (!origin.objects.Has(1) || !objects.Allows(origin.address, together + spare) ||
        !kept.Allows(origin.address, spareBytes)) {
        Refuse(from, RealtimeError::TooMuch,
               origin.objects.Has(1) ? tooFull : "So many things at once are too much for this room. Wait a moment");
        return takeBack();
    }
    out.bytes = {uint8_t(FromRoom::Instantiated)};
    out.Whole(from.number);
    out.Raw(whole);
    if (!Keep(from, KeptMessages::Instantiation, first, out.bytes)) return takeBack();
    origin.objects.Take(1);
    objects.Add(origin.address, together);
    for (int view = first; view < first + together; ++view) {
        View& added = views[view];
        added.creator = from.number;
        added.owner = placing & protocol::ForRoom ? 0 : from.number;
        added.isFixed = placing & protocol::Fixed;
        added.first = first;
        added.together = together;
        added.address = origin.address;
    }
    SendToAll(out, &from);
}

void Room::Destroy(Member& from, WireReader& message) {
    const uint64_t seen = message.Count();
    const int count = message.Int(1, protocol::longestMessage);
    host.Charge(from, count);
    std::vector<int> destroyed;
    bool isRefused = false;
    for (int i = 0; i < count; ++i) {
        const int id = message.Int(1, INT32_MAX);
        const auto view = views.find(id);
        if (!IsOfScene(id) && view == views.end()) continue;  // destroyed already
        // The controller of an object also controls its parts.
        const int whole = view != views.end() && view->second.first ? view->second.first : id;
        if (FlagsOf(from, id, seen) || FlagsOf(from, whole, seen))
            destroyed.push_back(id);
        else
            isRefused = true;
    }
    std::erase_if(destroyed, [&](int view) {
        if (!IsOfScene(view)) {
            RemoveView(view);
            return false;
        }
        // Keeps this message, as later joiners load the scene with the object in it.
        out.bytes = {uint8_t(FromRoom::Destroyed)};
        out.Whole(1);
        out.Whole(view);
        if (!Keep(from, KeptMessages::Destruction, view, out.bytes)) return true;
        kept.ForgetView(view, kept.Last());
        RemoveView(view);
        return false;
    });
    if (!destroyed.empty()) {
        out.bytes = {uint8_t(FromRoom::Destroyed)};
        out.Whole(int64_t(destroyed.size()));
        for (int view : destroyed) out.Whole(view);
        SendToAll(out, &from);
    }
    if (isRefused) Refuse(from, RealtimeError::NotAllowed, "Only its controller and the host destroy an object");
}

void Room::DestroyOf(Member& from, WireReader& message) {
    const int player = message.Int(1, INT32_MAX);
    if (from.number != player && from.number != hostNumber)
        return Refuse(from, RealtimeError::NotAllowed, "Only the host destroys the objects of others");
    host.Charge(from, double(views.size()) * listCost);
    std::vector<int> destroyed;
    for (auto& [id, view] : views)
        if (view.creator == player) destroyed.push_back(id);
    for (int view : destroyed) RemoveView(view);
    out.bytes = {uint8_t(FromRoom::DestroyedOf)};
    out.Whole(player);
    SendToAll(out, &from);
}

void Room::RemoveView(int id) {
    const auto view = views.find(id);
    if (view == views.end()) return;
    const int first = view->second.first ? view->second.first : id, together = view->second.together;
    for (int each = first; each < first + together; ++each) {
        if (const auto part = views.find(each); part != views.end()) {
            objects.Add(part->second.address, -1);
            views.erase(part);
        }
        if (!IsOfScene(each)) kept.ForgetView(each);
    }
}

Room::View* Room::Note(const Member& from, int id) {
    if (const auto known = views.find(id); known != views.end()) return &known->second;
    const uint32_t address = from.From().address;
    if (!IsOfScene(id) || !objects.Allows(address, 1)) return nullptr;
    objects.Add(address, 1);
    View& view = views[id];
    view.address = address;
    return &view;
}

void Room::Own(Member& from, WireReader& message) {
    const int id = message.Int(1, INT32_MAX), owner = message.Int(0, INT32_MAX);
    auto fail = [&] {
        out.bytes = {uint8_t(FromRoom::OwnFailed)};
        out.Whole(id);
        from.Send(out);
    };
    if (owner && !Find(owner)) return fail();
    View* view = Note(from, id);
    if (!view) return fail();
    if (view->owner == owner && !view->controller) return;
    const int before = ControllerOf(id);
    if (!MayPassOn(from, id, *view, owner)) return fail();
    if (before != from.number && !IsManager(id) && !HasPlaced(from, *view) && !MayTakeMore(from)) return fail();
    out.bytes = {uint8_t(FromRoom::Owned)};
    out.Whole(id);
    out.Whole(owner);
    out.Whole(view->owner);
    out.Whole(from.number);
    out.Count(changes + 1);
    if (!Keep(from, KeptMessages::Ownership, id, out.bytes)) return fail();
    view->ownerBefore = std::exchange(view->owner, owner);
    view->controller = 0;
    view->lockedBy = 0;
    view->changedAt = ++changes;
    view->changedTime = host.Now();
    view->wasGivenAway = before == from.number;
    SendToAll(out);
}

void Room::Lock(Member& from, WireReader& message) {
    const int id = message.Int(1, INT32_MAX);
    const bool on = message.Byte();
    if (ControllerOf(id) != from.number) return;  // another player controls it by now
    if (View* view = Note(from, id)) view->lockedBy = on ? from.number : 0;
}

void Room::NoteOwner(Member& from, WireReader& message) {
    const int id = message.Int(1, INT32_MAX), owner = message.Int(0, INT32_MAX);
    const int controller = message.Int(0, INT32_MAX);
    if (from.number != hostNumber) return;
    View* view = Note(from, id);
    if (!view) return;
    view->owner = owner;
    view->controller = controller;
}

// --- What the room's rights say ---

bool Room::IsManager(int view) const {
    return std::any_of(rights.managers.begin(), rights.managers.end(),
                       [=](auto& each) { return view >= each.first && view <= each.last; });
}

bool Room::IsAway(int player) const {
    const Member* member = Find(player);
    return !member || std::any_of(rights.away.begin(), rights.away.end(),
                                  [&](auto& key) { return member->properties.template Get<bool>(key); });
}

bool Room::HasPlaced(const Member& member, const View& view) {
    const auto& former = member.formerNumbers;
    return view.creator == member.number || std::find(former.begin(), former.end(), view.creator) != former.end();
}

bool Room::MayPassOn(const Member& from, int id, const View& view, int owner) const {
    const int controller = ControllerOf(id);
    if (from.number == controller || from.number == hostNumber) return true;
    if (view.isFixed || view.lockedBy == controller) return false;
    return !IsManager(id) || (owner == from.number && IsAway(controller));
}

bool Room::MayWrite(const Member& from, const Value& property, const ValueTable& changes) const {
    const auto* name = property.If<std::string>();
    for (auto& [owner, nickname] : ofOwners) {
        const bool isOwner = name && name->starts_with(owner);
        if (!isOwner && !(name && name->starts_with(nickname))) continue;
        const std::string key = owner + name->substr((isOwner ? owner : nickname).size());
        const auto now = properties.Get<std::string>(key);
        const bool isAnothers = std::any_of(members.begin(), members.end(), [&](const Member* member) {
            return member != &from && member->userId == now;
        });
        const auto next = changes.Get<std::string>(key, now);
        return !isAnothers && (next == from.userId || (next.empty() && IsEmptyText(changes.Find(property))));
    }
    for (auto& each : rights.ofViews)
        if (std::find(each.properties.begin(), each.properties.end(), property) != each.properties.end())
            return ControllerOf(each.view) == from.number;
    return from.number == hostNumber || !IsOfRoom(property);
}

bool Room::TakesSeveral(const Member& from, const ValueTable& changes) const {
    return std::ranges::any_of(ofOwners, [&](const auto& beginnings) {
        const auto isHis = [&](const std::pair<Value, Value>& property) {
            const auto *name = property.first.If<std::string>(), *owner = property.second.If<std::string>();
            return name && owner && name->starts_with(beginnings.first) && *owner == from.userId;
        };
        const auto taken = std::count_if(changes.begin(), changes.end(), isHis);
        if (taken != 1) return taken > 1;
        return std::any_of(properties.begin(), properties.end(),
                           [&](auto& property) { return isHis(property) && !changes.Has(property.first); });
    });
}

bool Room::IsOfRoom(const Value& property) const {
    if (IsServiceKey(property)) return true;
    const auto has = [&](const std::vector<Value>& keys) {
        return std::find(keys.begin(), keys.end(), property) != keys.end();
    };
    return has(rights.ofHost) ||
           std::any_of(rights.ofViews.begin(), rights.ofViews.end(), [&](auto& each) { return has(each.properties); });
}

// Some methods call another one on a part of the object: its name is their first argument.
bool Room::IsRemoval(std::string_view method, WireReader arguments) const {
    if (rights.removal.empty()) return false;
    const auto isOne = [this](std::string_view name) {
        return std::find(rights.removal.begin(), rights.removal.end(), name) != rights.removal.end();
    };
    if (isOne(method)) return true;
    if (arguments.Count() == 0) return false;
    const Value first = arguments.Value();
    const auto* name = first.If<std::string>();
    return name && isOne(*name);
}

bool Room::MayTakeMore(Member& from) {
    if (from.number == hostNumber) return true;
    const auto& limits = host.settings.limits;
    Budget& taken = from.From().taken;
    taken.Refill(host.Now(), limits.takenPerSecond, limits.takenAtOnce);
    if (!taken.Has(1)) {
        Refuse(from, RealtimeError::TooMuch,
               "You can't take or remove so many things of others at once. Wait a moment");
        return false;
    }
    taken.Take(1);
    return true;
}

// --- What later joiners get ---

bool Room::Keep(Member& from, KeptMessages::Kind kind, int view, const Bytes& content, std::string latest,
                uint8_t rights) {
    if (kept.Keep({kind, view, from.number, from.From().address, std::move(latest), rights, content})) return true;
    // `out` may hold the message that is being passed on.
    const Bytes whole = std::exchange(out.bytes, {});
    Refuse(from, RealtimeError::TooMuch, tooFull);
    out.bytes = whole;
    return false;
}

void Room::ForgetCalls(Member& from) {
    host.Charge(from, double(kept.Size()) * listCost);
    kept.ForgetCallsOf(from.number);
}

// --- Properties ---

bool Room::Apply(Member& from, ValueTable& table, int mostBytes, const ValueTable& changes,
                 const ValueTable& expected) {
    host.Charge(from, double(table.Size()) * (listCost + searchCost * double(changes.Size() + expected.Size())));
    if (!Stands(table, expected)) {
        Refuse(from, RealtimeError::ValueChanged, "An expected value was not there any more");
        return false;
    }
    ValueTable changed = table;
    for (auto& [key, value] : changes) {
        if (value.IsNothing())
            changed.Remove(key);
        else
            changed.Set(key, value);
    }
    if (!FitsTable(changed, mostBytes, host.settings.limits.properties)) {
        Refuse(from, RealtimeError::TooMuch, "The properties grow too large");
        return false;
    }
    table = std::move(changed);
    return true;
}

void Room::SetRoomProperties(Member& from, WireReader& message) {
    const ValueTable changes = message.Table(), expected = message.Table();
    if (!message.AtEnd()) request = message.Count();
    CheckServiceProperties(changes);
    ValueTable open;
    for (auto& [key, value] : changes) {
        if (!MayWrite(from, key, changes))
            return Refuse(from, RealtimeError::NotAllowed, "This property belongs to the host, a match or its owner");
        if (!IsOfRoom(key)) open.Set(key, value);
    }
    if (TakesSeveral(from, changes)) return Refuse(from, RealtimeError::NotAllowed, "One such thing for each player");
    if (const Value* keys = changes.Find(uint8_t(RoomKey::LobbyKeys));
        keys && !FitsLobby(*keys->If<ValueList>(), host.settings.limits))
        return Refuse(from, RealtimeError::TooMuch, "The lobby shows fewer properties");
    const uint32_t address = from.number == hostNumber ? 0 : from.From().address;
    if (address && !propertyShares.Allows(address, open))
        return Refuse(from, RealtimeError::TooMuch, "Guests have written too many properties");
    if (!Apply(from, properties, host.settings.limits.propertyBytes, changes, expected)) return;
    propertyShares.Note(address, open);
    out.bytes = {uint8_t(FromRoom::RoomProperties)};
    out.Write(changes);
    SendToAll(out, &from);
    if (request) out.Count(request);
    from.Send(out);
    host.changed.insert(name);
}

void Room::SetPlayerProperties(Member& from, WireReader& message) {
    Member* player = Find(message.Int(1, INT32_MAX));
    ValueTable changes = message.Table();
    const ValueTable expected = message.Table();
    if (!player) return;
    changes = WithTruePing(*player, std::move(changes));
    if (player != &from && from.number != hostNumber)
        return Refuse(from, RealtimeError::NotAllowed, "Only the host writes the properties of others");
    if (!HasShortNickname(changes)) return Refuse(from, RealtimeError::TooMuch, "A nickname is shorter");
    if (!Apply(from, player->properties, host.settings.limits.playerPropertyBytes, changes, expected)) return;
    out.bytes = {uint8_t(FromRoom::PlayerProperties)};
    out.Whole(player->number);
    out.Whole(from.number);
    out.Write(changes);
    SendToAll(out);
}

ValueTable Room::WithTruePing(const Member& player, ValueTable properties) const {
    if (host.Now() < player.enteredAt + lineSeconds) return properties;
    for (auto& right : rights.away) {
        const auto* ping = right.If<ValueList>();
        if (!ping || ping->empty()) continue;
        const Value& key = ping->front();
        const Value* claimed = properties.Find(key);
        const auto milliseconds = claimed ? claimed->To<int>() : std::nullopt;
        if (milliseconds && *milliseconds >= 0 && *milliseconds < player.Ping()) properties.Set(key, player.Ping());
    }
    return properties;
}

void Room::CorrectPings() {
    for (Member* member : members) {
        if (member->hasTruePing || host.Now() < member->enteredAt + lineSeconds) continue;
        member->hasTruePing = true;
        ValueTable corrected;
        for (auto& [key, value] : WithTruePing(*member, member->properties))
            if (const Value* claimed = member->properties.Find(key); !(*claimed == value)) corrected.Set(key, value);
        if (corrected.Size() == 0) continue;
        for (auto& [key, value] : corrected) member->properties.Set(key, value);
        out.bytes = {uint8_t(FromRoom::PlayerProperties)};
        out.Whole(member->number);
        out.Whole(member->number);
        out.Write(corrected);
        SendToAll(out);
    }
}

}  // namespace room_server
