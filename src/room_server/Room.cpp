#include "room_server/Room.h"

#include <algorithm>
#include <utility>

#include "room_server/RoomHost.h"

namespace room_server {

using namespace engine;
using protocol::FromRoom;
using protocol::RoomKey;
using protocol::ToRoom;

namespace {

constexpr double listCost = 1.0 / 16;  // of going through a list, in messages for each entry

bool IsOfScene(int view) { return view < protocol::viewsPerPlayer; }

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
        }
        if (!fits) throw MalformedMessage("a setting of the room is of the wrong kind");
    }
}

}  // namespace

Room::Room(RoomHost& host, std::string name, const RoomOptions& options)
    : host(host), name(std::move(name)), properties(options.properties) {
    properties.Set(uint8_t(RoomKey::Capacity), options.capacity);
    properties.Set(uint8_t(RoomKey::Open), options.open);
    properties.Set(uint8_t(RoomKey::Visible), options.visible);
    properties.Set(uint8_t(RoomKey::LobbyKeys), ValueList(options.lobbyKeys));
}

bool Room::IsFull() const {
    const int capacity = Service<int>(RoomKey::Capacity);
    return capacity > 0 && int(members.size()) >= capacity;
}

bool Room::AcceptsPlayers() const {
    return Service<bool>(RoomKey::Open) && !logFull && lastNumber < protocol::mostPlayerNumbers;
}

RoomSummary Room::Summary() const {
    RoomSummary summary;
    summary.room = name;
    summary.players = int(members.size());
    summary.capacity = Service<int>(RoomKey::Capacity);
    summary.open = AcceptsPlayers();
    summary.visible = Service<bool>(RoomKey::Visible);
    for (auto& key : Service<ValueList>(RoomKey::LobbyKeys))
        if (const Value* value = properties.Find(key)) summary.shown.Set(key, *value);
    return summary;
}

// --- Players ---

void Room::Enter(Member& member) {
    member.room = this;
    member.number = ++lastNumber;
    if (members.empty()) hostNumber = member.number;

    auto write = [&](const Member& player) {
        out.Whole(player.number);
        out.Text(player.userId);
        out.Write(player.properties);
    };
    out.bytes = {uint8_t(FromRoom::PlayerEntered)};
    write(member);
    SendToAll(out);
    members.push_back(&member);

    out.bytes = {uint8_t(FromRoom::Entered)};
    out.Whole(member.number);
    out.Whole(hostNumber);
    out.Count(changes);
    out.Text(name.substr(name.rfind('\n') + 1));
    out.Write(properties);
    out.Count(members.size());
    for (Member* player : members) write(*player);
    member.Send(out);
    for (auto& entry : log) member.Send(entry.second.message);
    host.changed.insert(name);
}

void Room::Leave(Member& member) {
    std::erase(members, &member);
    if (members.empty()) return;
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

// --- Messages ---

void Room::Receive(Member& from, WireReader& message, bool reliable) {
    const auto kind = ToRoom(message.Byte());
    if (!reliable && kind != ToRoom::Event && kind != ToRoom::Stream)
        throw MalformedMessage("a message came over the unreliable channel");
    switch (kind) {
        case ToRoom::Ping:
            out.bytes = {uint8_t(FromRoom::Pong)};
            out.Double(message.Double());
            return from.Send(out);
        case ToRoom::Event: return PassEvent(from, message, reliable);
        case ToRoom::Call: return PassCall(from, message);
        case ToRoom::Stream: return PassStream(from, message, reliable);
        case ToRoom::Instantiate: return Instantiate(from, message);
        case ToRoom::Destroy: return Destroy(from, message);
        case ToRoom::DestroyOf: return DestroyOf(from, message);
        case ToRoom::Own: return Own(from, message);
        case ToRoom::NoteOwner: return NoteOwner(from, message);
        case ToRoom::ForgetCalls: return ForgetCalls(from);
        case ToRoom::RoomProperties: return SetRoomProperties(from, message);
        case ToRoom::PlayerProperties: return SetPlayerProperties(from, message);
        case ToRoom::SetHost: return SetHost(from, message);
        case ToRoom::Enter: break;
    }
    throw MalformedMessage("a message does not belong here");
}

void Room::Refuse(Member& member, int code, std::string_view text) {
    out.bytes = {uint8_t(FromRoom::Refused)};
    out.Whole(code);
    out.Text(text);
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

void Room::PassStream(Member& from, WireReader& message, bool reliable) {
    out.bytes = {uint8_t(FromRoom::Stream)};
    out.Whole(from.number);
    out.Raw(message.Rest());
    SendToAll(out, &from, reliable);
}

void Room::PassCall(Member& from, WireReader& message) {
    Receivers receivers = ReadReceivers(message);
    const uint64_t seen = message.Count();
    const int view = message.Int(1, INT32_MAX);
    if (!IsOfScene(view) && !views.contains(view)) return;  // destroyed meanwhile
    out.bytes = {uint8_t(FromRoom::Call), FlagsOf(from, view, seen)};
    out.Whole(view);
    out.Whole(from.number);
    out.Raw(message.Rest());
    // The sender of a plain call to all has run it already.
    const int group = receivers.flags & protocol::GroupMask;
    if (group == protocol::ToAll && !(receivers.flags & protocol::ViaServer)) receivers.flags |= protocol::ToOthers;
    Send(from, receivers, out, true);
    if (!(receivers.flags & protocol::Buffered)) return;
    const std::string key = receivers.flags & protocol::LatestOnly
                                ? std::to_string(view) + ":" + receivers.about + ":" + message.Text()
                                : std::string();
    // A replay tells when it was sent, and that it is one.
    WireWriter replay;
    replay.bytes = {uint8_t(FromRoom::Call), uint8_t(out.bytes[1] | protocol::Replayed)};
    replay.Double(host.Now());
    replay.Raw(std::span(out.bytes).subspan(2));
    Store({Stored::Call, view, from.number, key, std::move(replay.bytes)});
}

// --- Objects ---

int Room::ControllerOf(int view, uint64_t changesSeen) const {
    auto known = views.find(view);
    if (known == views.end()) return hostNumber;
    if (known->second.controller) return known->second.controller;
    const int owner = changesSeen < known->second.changedAt ? known->second.ownerBefore : known->second.owner;
    return owner ? owner : hostNumber;
}

uint8_t Room::FlagsOf(const Member& sender, int view, uint64_t changesSeen) const {
    return (sender.number == hostNumber ? protocol::FromHost : 0) |
           (sender.number == ControllerOf(view, changesSeen) ? protocol::FromOwner : 0);
}

void Room::Instantiate(Member& from, WireReader& message) {
    const auto whole = message.Rest();
    const int first = message.Int(1, INT32_MAX), together = message.Int(1, protocol::viewsPerPlayer);
    const bool forRoom = message.Byte();
    if (first / protocol::viewsPerPlayer != from.number ||
        (first + together - 1) / protocol::viewsPerPlayer != from.number)
        throw MalformedMessage("it uses the view ids of another player");
    for (int view = first; view < first + together; ++view) {
        const bool isNew =
            views.try_emplace(view, View{from.number, forRoom ? 0 : from.number, 0, 0, 0, first, together}).second;
        if (!isNew) throw MalformedMessage("it uses a view id twice");
    }
    out.bytes = {uint8_t(FromRoom::Instantiated)};
    out.Whole(from.number);
    out.Raw(whole);
    SendToAll(out, &from);
    Store({Stored::Instantiation, first, from.number, {}, out.bytes});
}

void Room::Destroy(Member& from, WireReader& message) {
    const uint64_t seen = message.Count();
    const auto list = message.Rest();
    std::vector<int> destroyed(message.Int(1, protocol::longestMessage));
    for (int& view : destroyed) view = message.Int(1, INT32_MAX);
    const int first = destroyed.front();
    if (!IsOfScene(first) && !views.contains(first)) return;  // done already
    if (!FlagsOf(from, first, seen))
        return Refuse(from, RealtimeError::NotAllowed, "Only its controller and the host destroy an object");
    out.bytes = {uint8_t(FromRoom::Destroyed)};
    out.Raw(list);
    SendToAll(out, &from);
    for (int view : destroyed) {
        RemoveView(view);
        if (!IsOfScene(view)) continue;
        // Later joiners load the scene with the object in it.
        out.bytes = {uint8_t(FromRoom::Destroyed)};
        out.Whole(1);
        out.Whole(view);
        Store({Stored::Destruction, view, from.number, {}, out.bytes});
    }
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
    auto view = views.find(id);
    const int first = view != views.end() && view->second.first ? view->second.first : id;
    const int together = view != views.end() ? view->second.together : 1;
    for (int each = first; each < first + together; ++each) {
        views.erase(each);
        auto stored = storedOfView.find(each);
        if (stored == storedOfView.end()) continue;
        for (uint64_t number : std::set(stored->second)) Unstore(number);
    }
}

void Room::Own(Member& from, WireReader& message) {
    const int id = message.Int(1, INT32_MAX), owner = message.Int(0, INT32_MAX);
    if ((!IsOfScene(id) && !views.contains(id)) || (owner && !Find(owner))) {
        out.bytes = {uint8_t(FromRoom::OwnFailed)};
        out.Whole(id);
        return from.Send(out);
    }
    View& view = views[id];
    if (view.owner == owner && !view.controller) return;
    view.ownerBefore = std::exchange(view.owner, owner);
    view.controller = 0;
    view.changedAt = ++changes;
    out.bytes = {uint8_t(FromRoom::Owned)};
    out.Whole(id);
    out.Whole(owner);
    out.Whole(view.ownerBefore);
    out.Whole(from.number);
    out.Count(changes);
    SendToAll(out);
    // Of several changes with no stored call between them, the last says all.
    if (auto stored = storedOfView.find(id); stored != storedOfView.end()) {
        const uint64_t newest = *stored->second.rbegin();
        if (log.at(newest).kind == Stored::Ownership) Unstore(newest);
    }
    Store({Stored::Ownership, id, from.number, {}, out.bytes});
}

void Room::NoteOwner(Member& from, WireReader& message) {
    const int id = message.Int(1, INT32_MAX), owner = message.Int(0, INT32_MAX);
    const int controller = message.Int(0, INT32_MAX);
    if (from.number != hostNumber || (!IsOfScene(id) && !views.contains(id))) return;
    View& view = views[id];
    view.owner = owner;
    view.controller = controller;
}

// --- The stored messages ---

void Room::Store(Stored entry) {
    if (logFull) return;
    if (!entry.latest.empty())
        if (auto older = latest.find(entry.latest); older != latest.end()) Unstore(older->second);
    const auto& limits = host.settings.limits;
    if (int(log.size()) >= limits.storedMessages || storedBytes + entry.message.size() > size_t(limits.storedBytes)) {
        logFull = true;
        host.changed.insert(name);
        return;
    }
    storedBytes += entry.message.size();
    storedOfView[entry.view].insert(++lastStored);
    if (!entry.latest.empty()) latest[entry.latest] = lastStored;
    log.emplace(lastStored, std::move(entry));
}

void Room::Unstore(uint64_t number) {
    auto entry = log.find(number);
    const Stored& stored = entry->second;
    storedBytes -= stored.message.size();
    if (!stored.latest.empty()) latest.erase(stored.latest);
    auto ofView = storedOfView.find(stored.view);
    ofView->second.erase(number);
    if (ofView->second.empty()) storedOfView.erase(ofView);
    log.erase(entry);
}

void Room::ForgetCalls(Member& from) {
    host.Charge(from, double(log.size()) * listCost);
    std::vector<uint64_t> calls;
    for (auto& [number, entry] : log)
        if (entry.kind == Stored::Call && entry.sender == from.number) calls.push_back(number);
    for (uint64_t number : calls) Unstore(number);
}

// --- Properties ---

bool Room::Apply(Member& from, ValueTable& table, const ValueTable& changes, const ValueTable& expected) {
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
    WireWriter measure;
    measure.Write(changed);
    host.Charge(from, double(measure.bytes.size()) / 64 * listCost);
    if (int(measure.bytes.size()) > host.settings.limits.propertyBytes) {
        Refuse(from, RealtimeError::TooMuch, "The properties grow too large");
        return false;
    }
    table = std::move(changed);
    return true;
}

void Room::SetRoomProperties(Member& from, WireReader& message) {
    const ValueTable changes = message.Table(), expected = message.Table();
    CheckServiceProperties(changes);
    if (!Apply(from, properties, changes, expected)) return;
    out.bytes = {uint8_t(FromRoom::RoomProperties)};
    out.Write(changes);
    SendToAll(out);
    host.changed.insert(name);
}

void Room::SetPlayerProperties(Member& from, WireReader& message) {
    Member* player = Find(message.Int(1, INT32_MAX));
    const ValueTable changes = message.Table(), expected = message.Table();
    if (!player) return;
    if (player != &from && from.number != hostNumber)
        return Refuse(from, RealtimeError::NotAllowed, "Only the host writes the properties of others");
    if (!Apply(from, player->properties, changes, expected)) return;
    out.bytes = {uint8_t(FromRoom::PlayerProperties)};
    out.Whole(player->number);
    out.Whole(from.number);
    out.Write(changes);
    SendToAll(out);
}

}  // namespace room_server
