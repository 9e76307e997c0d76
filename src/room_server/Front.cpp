#include "room_server/Front.h"

#include <algorithm>
#include <random>
#include <utility>

#include "engine/base/Log.h"
#include "engine/net/RoomRights.h"
#include "room_server/RoomHost.h"

namespace room_server {

using namespace engine;
using protocol::FromFront;
using protocol::ToFront;

namespace {

constexpr double lobbyInterval = 0.25;                     // seconds between two lists of changes
constexpr size_t listBytes = 16 * 1024;                    // bytes of rooms in one message, about
constexpr double requestCost = 200;                        // cost of creating or joining a room, in messages
constexpr double roomsPerSecond = 0.5;                     // rooms that an address may make, after the first ones
constexpr double longestSilentWait = 2;                    // seconds to wait after failures; a longer wait is refused
constexpr double newSeconds = 2;                           // until the lobby has surely told everybody of a new room
constexpr double meetingSeconds = 4;                       // for which a player waits for others to enter a new room
constexpr double nameCost = 10;                            // cost of looking up one friend, in messages
constexpr double regionSeconds = 60;                       // for a client that only asks for the regions
constexpr double changesPerSecond = 1, changesAtOnce = 5;  // of a room, that the lobby hears of

std::string Name(WireReader& message) {
    std::string name = message.Text(protocol::longestName);
    if (name.find('\n') != std::string::npos) throw MalformedMessage("a name has more than one line");
    return name;
}

std::string InScope(const std::string& scope, const std::string& name) { return scope + "\n" + name; }
std::string ScopeOf(const std::string& room) { return room.substr(0, room.rfind('\n')); }
std::string NameOf(const std::string& room) { return room.substr(room.rfind('\n') + 1); }

// The kind of the room that is asked for, with its scope; empty: none.
std::string KindOf(const Ticket& ticket) {
    const Value* kind = ticket.options.properties.Find(uint8_t(protocol::RoomKey::Kind));
    const auto* text = kind ? kind->If<std::string>() : nullptr;
    // While a client waits for such a room, its kind is looked up again and again, so it must not be long.
    const bool isKind = text && !text->empty() && text->size() <= protocol::longestName;
    return isKind ? InScope(ScopeOf(ticket.room), *text) : "";
}

std::vector<std::string> Names(WireReader& message) {
    std::vector<std::string> names(message.Int(0, protocol::mostListed));
    for (auto& name : names) name = Name(message);
    return names;
}

std::string RandomCode() {
    std::random_device random;
    std::string code;
    for (int i = 0; i < 16; ++i) code += char(random());
    return code;
}

bool IsListed(const RoomSummary& room) { return room.visible && room.open && room.players > 0; }

// Each room is a frame, so that one which a client can't read does not spoil the list.
void WriteRoom(WireWriter& message, const std::string& name, const RoomSummary* room, bool hasPassword) {
    WireWriter entry;
    entry.Text(name);
    entry.Byte(room == nullptr);
    if (room) {
        entry.Whole(room->players);
        entry.Whole(room->capacity);
        entry.Byte(hasPassword);
        entry.Write(room->shown);
    }
    message.Frame(entry.bytes);
}

// Sends rooms in as many messages as they need.
class RoomList {
public:
    explicit RoomList(std::function<void(const WireWriter&)> send) : send(std::move(send)) {}
    void Add(const std::string& name, const RoomSummary* room, bool hasPassword) {
        if (rooms.bytes.size() > listBytes) Send(true);
        WriteRoom(rooms, name, room, hasPassword);
    }
    size_t Waiting() const { return rooms.bytes.size(); }
    void End(bool evenIfEmpty) {
        if (evenIfEmpty || !rooms.bytes.empty()) Send(false);
    }

private:
    void Send(bool more) {
        auto message = Start(FromFront::Rooms);
        message.Byte(more);
        message.Raw(rooms.bytes);
        rooms.bytes.clear();
        send(message);
    }
    std::function<void(const WireWriter&)> send;
    WireWriter rooms;
};

}  // namespace

Front::Front(const Settings& settings, Common& common, std::vector<RoomHost*> roomHosts)
    : Host(settings, common, settings.port, settings.clientsPerThread), roomHosts(std::move(roomHosts)) {}

std::unique_ptr<Peer> Front::NewPeer() { return std::make_unique<Client>(); }

void Front::Receive(Peer& from, WireReader& message, bool) {
    Client& client = static_cast<Client&>(from);
    const auto kind = ToFront(message.Byte());
    const bool loggedIn = !client.userId.empty();
    switch (kind) {
        case ToFront::AskRegions:
            if (!std::exchange(client.askedRegions, true)) client.mayStayUntil = Now() + regionSeconds;
            return SendRegions(client);
        case ToFront::Login:
            if (client.scope.empty()) return Login(client, message);
            break;
        case ToFront::Ping: {
            auto answer = Start(FromFront::Pong);
            answer.Double(message.Double());
            return client.Send(answer);
        }
        case ToFront::JoinLobby:
            if (loggedIn) return JoinLobby(client);
            break;
        case ToFront::LeaveLobby:
            if (!loggedIn) break;
            client.inLobby = false;
            lobbies[client.scope].clients.erase(&client);
            return client.Send(Start(FromFront::LeftLobby));
        case ToFront::FindFriends:
            if (loggedIn) return FindFriends(client, message);
            break;
        case ToFront::CreateRoom:
            if (loggedIn) return CreateRoom(client, message);
            break;
        case ToFront::JoinRoom:
            if (loggedIn) return JoinRoom(client, message);
            break;
    }
    throw MalformedMessage("a message does not belong here");
}

void Front::Left(Peer& peer) {
    Client& client = static_cast<Client&>(peer);
    requesters.erase(client.request);
    if (client.inLobby) lobbies[client.scope].clients.erase(&client);
    auto user = users.find(InScope(client.scope, client.userId));
    if (user == users.end() || user->second.client != &client) return;
    user->second.client = nullptr;
    TakeLeave(user->first, user->second);
}

// Keeps the id of a user who has left for a while: he may be on his way from a room to the lobby, or his line is
// broken.
void Front::TakeLeave(const std::string& name, User& user) {
    if (user.IsHere()) return;
    user.leftAt = Now();
    auto& gone = absent[user.address];
    gone.push_back({name, Now()});
    if (gone.size() > size_t(settings.limits.userIdsKept)) {
        const auto first = users.find(gone.front().user);
        if (first != users.end() && !first->second.IsHere() && first->second.leftAt == gone.front().since)
            users.erase(first);
        gone.pop_front();
    }
}

void Front::ForgetAbsent() {
    for (auto entry = absent.begin(); entry != absent.end();) {
        auto& gone = entry->second;
        while (!gone.empty() && Now() >= gone.front().since + settings.limits.userIdSeconds) {
            const auto user = users.find(gone.front().user);
            if (user != users.end() && !user->second.IsHere() && user->second.leftAt == gone.front().since)
                users.erase(user);
            gone.pop_front();
        }
        entry = gone.empty() ? absent.erase(entry) : std::next(entry);
    }
}

void Front::SendRegions(Client& client) {
    auto answer = Start(FromFront::Regions);
    const std::vector<std::string> own = settings.region.empty()
                                             ? std::vector<std::string>(std::begin(allRegions), std::end(allRegions))
                                             : std::vector{settings.region};
    answer.Whole(int64_t(own.size() + settings.otherRegions.size()));
    for (const std::string& region : own) {
        answer.Text(region);
        answer.Text("");  // empty: the server that the client has asked
    }
    for (auto& region : settings.otherRegions) {
        answer.Text(region.code);
        answer.Text(region.server);
    }
    client.Send(answer);
}

void Front::Login(Client& client, WireReader& message) {
    const std::string application = Name(message), version = Name(message), userId = Name(message);
    const std::string key = message.Text(protocol::longestName);
    if (userId.empty() || key.empty()) throw MalformedMessage("it gave no user id");
    const std::string scope = application + "\n" + version;
    User& user = users[InScope(scope, userId)];
    if (!user.key.empty() && user.key != key) return Refuse(client, RealtimeError::UserIdInUse, "User id is in use");
    if (user.client) {
        Client& older = *std::exchange(user.client, nullptr);
        Drop(older, "the same user connected again");
    }
    user.key = key;
    user.client = &client;
    user.address = client.From().address;
    client.scope = scope;
    client.name = client.userId = userId;
    client.mayStayUntil = Peer::forGood;
    client.Send(Start(FromFront::LoggedIn));
}

void Front::Refuse(Client& client, int code, std::string_view text) {
    EndRequest(client);
    auto answer = Start(FromFront::Refused);
    answer.Whole(code);
    answer.Text(text);
    client.Send(answer);
}

// --- Lobby ---

void Front::JoinLobby(Client& client) {
    Lobby& lobby = lobbies[client.scope];
    Charge(client, double(lobby.listed.size() + lobby.changed.size()));
    client.inLobby = true;
    lobby.clients.insert(&client);
    client.Send(Start(FromFront::JoinedLobby));
    RoomList list([&](auto& message) { client.Send(message); });
    // Also lists new rooms of which the lobby has not been told yet: their turn may come late.
    for (auto& name : lobby.changed) {
        const auto room = rooms.find(InScope(client.scope, name));
        if (room != rooms.end() && IsListed(room->second.summary)) lobby.listed.insert(name);
    }
    for (auto& name : lobby.listed) {
        const auto room = rooms.find(InScope(client.scope, name));
        if (room != rooms.end() && IsListed(room->second.summary))
            list.Add(name, &room->second.summary, !room->second.passwordDigest.empty());
    }
    list.End(true);
}

// Tells the clients of changed rooms, as many as the limits allow. The addresses that made the rooms take turns, and of
// each room only the last state is sent, so that rooms which change all the time don't hide the others.
void Front::TellChanges(const std::string& scope, Lobby& lobby) {
    const double perSecond = settings.limits.lobbyBytesPerSecond;
    lobby.bytes.Refill(Now(), perSecond, perSecond * lobbyInterval);
    RoomList list([&](auto& message) {
        if (!lobby.clients.empty()) lobby.bytes.Take(double(message.bytes.size()));
        for (Client* client : lobby.clients) client->Send(message);
    });
    std::unordered_map<uint32_t, std::vector<std::pair<double, std::string>>> byMaker;
    std::erase_if(lobby.changed, [&](auto& name) {
        const auto room = rooms.find(InScope(scope, name));
        if (room != rooms.end() && IsListed(room->second.summary)) {
            byMaker[room->second.address].emplace_back(room->second.toldAt, name);
            return false;
        }
        if (lobby.listed.erase(name)) list.Add(name, nullptr, false);
        return true;
    });
    std::vector<std::pair<uint64_t, uint32_t>> makers;
    for (auto& [address, changed] : byMaker) {
        std::sort(changed.rbegin(), changed.rend());  // the room that was told longest ago comes last
        makers.emplace_back(lobby.heardOf[address], address);
    }
    std::erase_if(lobby.heardOf, [&](auto& entry) { return !byMaker.contains(entry.first); });
    std::sort(makers.begin(), makers.end());
    while (!makers.empty()) {
        std::erase_if(makers, [&](auto& maker) {
            auto& names = byMaker[maker.second];
            if (names.empty()) return true;
            const std::string name = std::move(names.back().second);
            names.pop_back();
            RoomEntry& room = rooms.at(InScope(scope, name));
            room.changes.Refill(Now(), changesPerSecond, changesAtOnce);
            if (!room.changes.Has(1)) return false;
            if (!lobby.clients.empty() && !lobby.bytes.Has(double(list.Waiting()))) {
                names.clear();
                return true;
            }
            room.changes.Take(1);
            room.toldAt = Now();
            lobby.heardOf[maker.second] = ++lobby.told;
            lobby.changed.erase(name);
            lobby.listed.insert(name);
            list.Add(name, &room.summary, !room.passwordDigest.empty());
            return false;
        });
    }
    list.End(false);
}

void Front::Turn() {
    std::erase_if(requests, [this](auto& request) { return Begin(request); });
    if (Now() < lobbyToldAt + lobbyInterval) return;
    lobbyToldAt = Now();
    ForgetAbsent();
    std::erase_if(newRooms, [this](auto& entry) { return Now() >= entry.second.madeAt + newSeconds; });
    for (auto& [scope, lobby] : lobbies) TellChanges(scope, lobby);
    std::erase_if(lobbies, [](auto& entry) { return entry.second.clients.empty() && entry.second.listed.empty(); });
}

void Front::RoomChanged(const RoomSummary& summary) {
    auto room = rooms.find(summary.room);
    if (room == rooms.end() || room->second.summary.id != summary.id) return;
    room->second.summary = summary;
    lobbies[ScopeOf(summary.room)].changed.insert(NameOf(summary.room));
}

void Front::RoomEnded(const std::string& name, uint64_t id) {
    auto room = rooms.find(name);
    if (room == rooms.end() || room->second.summary.id != id) return;
    // Nobody has entered, so this was a try whether there is a room of this name: it counts like a wrong password.
    if (room->second.summary.players == 0) From(room->second.address).Fail(Now());
    rooms.erase(room);
    lobbies[ScopeOf(name)].changed.insert(NameOf(name));
}

void Front::UserLeft(const std::string& name, const std::string& room) {
    auto user = users.find(name);
    if (user == users.end()) return;
    auto& places = user->second.rooms;
    if (auto place = std::find(places.begin(), places.end(), room); place != places.end()) places.erase(place);
    TakeLeave(user->first, user->second);
}

void Front::FindFriends(Client& client, WireReader& message) {
    const auto names = Names(message);
    Charge(client, nameCost * double(names.size()));
    auto answer = Start(FromFront::Friends);
    answer.Whole(int64_t(names.size()));
    for (auto& name : names) {
        auto user = users.find(InScope(client.scope, name));
        answer.Text(name);
        answer.Byte(user != users.end() && user->second.IsHere());
        // Anybody who knows the name of a hidden room can enter it, so it is not sent.
        auto room =
            user != users.end() && !user->second.rooms.empty() ? rooms.find(user->second.rooms.back()) : rooms.end();
        answer.Text(room != rooms.end() && room->second.summary.visible ? NameOf(room->first) : "");
    }
    client.Send(answer);
}

// --- Rooms ---

void Front::CreateRoom(Client& client, WireReader& message) {
    Ticket ticket;
    ticket.create = true;
    auto& options = ticket.options;
    options.name = Name(message);
    std::string password = message.Text(protocol::longestName);
    options.capacity = message.Int(0, 255);
    options.open = message.Byte();
    options.visible = message.Byte();
    options.properties = message.Table();
    options.lobbyKeys = message.List();
    options.rights = ReadRights(message);
    if (options.name.empty()) throw MalformedMessage("a room has no name");
    ticket.room = InScope(client.scope, options.name);
    Charge(client, requestCost);
    if (!Room::Fits(options, settings.limits))
        return Refuse(client, RealtimeError::TooMuch, "The room has too many properties");
    Ask(client, std::move(ticket), std::move(password));
}

void Front::JoinRoom(Client& client, WireReader& message) {
    Ticket ticket;
    ticket.room = InScope(client.scope, Name(message));
    std::string password = message.Text(protocol::longestName);
    Charge(client, requestCost);
    Ask(client, std::move(ticket), std::move(password));
}

void Front::Ask(Client& client, Ticket ticket, std::string password) {
    if (client.request) throw MalformedMessage("it asks for two rooms at once");
    client.request = ++lastRequest;
    requesters[client.request] = &client;
    ticket.userId = client.userId;
    ticket.user = InScope(client.scope, client.userId);
    ticket.key = users[ticket.user].key;
    requests.push_back({client.request, client.From().address, std::move(ticket), std::move(password), Now()});
}

// Checks one password of an address at a time, as its result decides how long the next attempt has to wait.
bool Front::Begin(Request& request) {
    const auto requester = requesters.find(request.number);
    if (requester == requesters.end()) return true;  // the client has left
    Client& client = *requester->second;
    Origin& origin = client.From();
    const auto room = rooms.find(request.ticket.room);
    // The player who makes the room is still on his way into it: wait for him.
    if (!request.ticket.create && room != rooms.end() && !room->second.IsEntered()) return false;
    if (!request.ticket.create && room != rooms.end() && room->second.IsPublic()) {
        Join(&client, request, true);
        return true;
    }
    if (const double seconds = origin.MustWait(Now()); seconds > longestSilentWait) {
        Refuse(client, RealtimeError::TooMuch,
               "Too many wrong passwords or names from here: wait " + std::to_string(int(seconds) + 1) + " s");
        return true;
    } else if (seconds > 0) {
        return false;
    }
    if (request.ticket.create && request.password.empty()) {
        RoomEntry* like = FindNewRoomLike(request.ticket);
        const bool isEntered = like && like->IsEntered();
        // Waits for the player who has made that room to enter it, but not for long: he may never come.
        if (like && !isEntered && Now() < request.askedAt + meetingSeconds) return false;
        if (!isEntered) {
            Create(client, std::move(request.ticket), "");
            return true;
        }
        request.ticket.create = false;
        request.ticket.room = like->summary.room;
        SendToRoom(client, *like, std::move(request.ticket));
        return true;
    }
    if (!request.ticket.create && (room == rooms.end() || room->second.passwordDigest.empty())) {
        Join(&client, request, true);
        return true;
    }
    if (origin.isAsking) return false;
    origin.isAsking = true;
    const std::string digest = request.ticket.create ? "" : rooms.at(request.ticket.room).passwordDigest;
    common.passwords.Do([this, request = std::move(request), digest] {
        std::string made;
        bool right = false;
        try {
            if (request.ticket.create)
                made = PasswordDigest(request.password);
            else
                right = MatchesPassword(request.password, digest);
        } catch (const std::exception& failed) {
            Log::Error(std::string("room server: a password could not be looked at: ") + failed.what());
        }
        Post([this, request, made, right] {
            From(request.address).isAsking = false;
            const auto requester = requesters.find(request.number);
            Client* client = requester != requesters.end() ? requester->second : nullptr;
            if (!request.ticket.create)
                Join(client, request, right);
            else if (client)
                Create(*client, request.ticket, made);
        });
    });
    return true;
}

// Returns the room of the same kind that somebody has just made, if there is a place in it. The player who asks for
// another one may not have been told of it yet.
Front::RoomEntry* Front::FindNewRoomLike(const Ticket& ticket) {
    const auto made = newRooms.find(KindOf(ticket));
    if (made == newRooms.end() || Now() >= made->second.madeAt + newSeconds) return nullptr;
    const auto room = rooms.find(made->second.name);
    if (room == rooms.end() || !room->second.IsPublic()) return nullptr;
    const RoomSummary& summary = room->second.summary;
    const bool isFull = summary.capacity > 0 && summary.players >= summary.capacity;
    return summary.open && !isFull ? &room->second : nullptr;
}

void Front::Create(Client& client, Ticket ticket, std::string passwordDigest) {
    if (auto room = rooms.find(ticket.room); room != rooms.end()) {
        // The answer tells that there is a hidden room, so it counts like a wrong password.
        if (!room->second.summary.visible) client.From().Fail(Now());
        return Refuse(client, RealtimeError::RoomExists, "A room with this name exists already");
    }
    int ofUser = 0, ofAddress = 0;
    for (auto& [name, room] : rooms) {
        ofUser += room.maker == ticket.user;
        ofAddress += room.address == client.From().address;
    }
    Budget& created = client.From().rooms;
    created.Refill(Now(), roomsPerSecond, settings.limits.roomsPerAddress);
    const bool byHim = ofUser >= settings.limits.roomsPerUser;
    if (byHim || ofAddress >= settings.limits.roomsPerAddress || !created.Has(1)) {
        Complain(client, byHim ? "has made too many rooms" : "could not make a room: its address has too many");
        return Refuse(client, RealtimeError::TooMuch,
                      byHim ? "You have made too many rooms" : "Too many rooms were made from your network");
    }

    created.Take(1);
    RoomEntry& room = rooms[ticket.room];
    room.host = roomHosts[nextHost++ % roomHosts.size()];
    room.maker = ticket.user;
    room.address = client.From().address;
    room.passwordDigest = std::move(passwordDigest);
    room.summary.room = ticket.room;
    room.summary.id = ++lastRoom;
    room.summary.visible = ticket.options.visible;
    if (const std::string kind = KindOf(ticket); !kind.empty()) newRooms[kind] = {ticket.room, Now()};
    SendToRoom(client, room, std::move(ticket));
}

// `client` is null if it has left; a wrong password counts all the same.
void Front::Join(Client* client, const Request& request, bool rightPassword) {
    Origin& origin = From(request.address);
    auto room = rooms.find(request.ticket.room);
    if (room == rooms.end() || !room->second.summary.open) {
        // Rooms for friends are found by their names alone, so trying names is like trying passwords.
        if (room == rooms.end() || !room->second.IsPublic()) origin.Fail(Now());
        if (client) Refuse(*client, RealtimeError::RoomNotFound, "The room does not exist or is closed");
        return;
    }
    if (!rightPassword) {
        origin.Fail(Now());
        common.complaints.Say(request.address, "a wrong password for a room", Now());
        if (client) Refuse(*client, RealtimeError::WrongPassword, "The password is wrong");
        return;
    }
    if (!client) return;
    const auto& summary = room->second.summary;
    if (summary.capacity > 0 && summary.players >= summary.capacity)
        return Refuse(*client, RealtimeError::RoomFull, "The room is full");
    SendToRoom(*client, room->second, request.ticket);
}

void Front::SendToRoom(Client& client, RoomEntry& room, Ticket ticket) {
    EndRequest(client);
    ticket.code = RandomCode();
    ticket.roomId = room.summary.id;
    auto& places = users[ticket.user].rooms;
    places.push_back(ticket.room);
    RoomHost& host = *room.host;
    auto answer = Start(FromFront::EnterRoom);
    answer.Count(host.Port());
    answer.Text(ticket.code);
    host.Post([&host, ticket = std::move(ticket)] { host.Expect(ticket); });
    client.Send(answer);
}

void Front::EndRequest(Client& client) { requesters.erase(std::exchange(client.request, 0)); }

}  // namespace room_server
