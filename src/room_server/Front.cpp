#include "room_server/Front.h"

#include <algorithm>
#include <random>
#include <utility>

#include "engine/net/Password.h"
#include "room_server/RoomHost.h"

namespace room_server {

using namespace engine;
using protocol::FromFront;
using protocol::ToFront;

namespace {

constexpr double lobbyInterval = 0.25;  // seconds between two lists of changes
constexpr int roomsInMessage = 100;
constexpr double requestCost = 500;  // of creating or joining a room, in messages: digests take their time

std::string Name(WireReader& message) {
    std::string name = message.Text(protocol::longestName);
    if (name.find('\n') != std::string::npos) throw MalformedMessage("a name has more than one line");
    return name;
}

std::string InScope(const std::string& scope, const std::string& name) { return scope + "\n" + name; }
std::string ScopeOf(const std::string& room) { return room.substr(0, room.rfind('\n')); }
std::string NameOf(const std::string& room) { return room.substr(room.rfind('\n') + 1); }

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

void WriteRoom(WireWriter& message, const std::string& name, const RoomSummary* room) {
    message.Text(name);
    message.Byte(room == nullptr);
    if (!room) return;
    message.Whole(room->players);
    message.Whole(room->capacity);
    message.Write(room->shown);
}

}  // namespace

Front::Front(const Settings& settings, std::vector<RoomHost*> roomHosts)
    : Host(settings, settings.port, settings.clientsPerThread), roomHosts(std::move(roomHosts)) {}

std::unique_ptr<Peer> Front::NewPeer() { return std::make_unique<Client>(); }

void Front::Receive(Peer& from, WireReader& message, bool) {
    Client& client = static_cast<Client&>(from);
    const auto kind = ToFront(message.Byte());
    const bool loggedIn = !client.userId.empty();
    switch (kind) {
        case ToFront::AskRegions: client.known = true; return SendRegions(client);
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
        case ToFront::ChatLogin:
            if (client.scope.empty()) return LoginToChat(client, message);
            break;
        case ToFront::ChatSubscribe:
        case ToFront::ChatUnsubscribe:
            if (!client.nickname.empty()) return ChangeChannels(client, message, kind == ToFront::ChatSubscribe);
            break;
        case ToFront::ChatPublish:
            if (!client.nickname.empty()) return Publish(client, message);
            break;
    }
    throw MalformedMessage("a message does not belong here");
}

void Front::Left(Peer& peer) {
    Client& client = static_cast<Client&>(peer);
    if (client.inLobby) lobbies[client.scope].clients.erase(&client);
    for (auto& channel : client.channels) {
        auto members = channels.find(channel);
        members->second.erase(&client);
        if (members->second.empty()) channels.erase(members);
    }
    auto user = users.find(InScope(client.scope, client.userId));
    if (user == users.end() || user->second.client != &client) return;
    user->second.client = nullptr;
    if (user->second.room.empty()) users.erase(user);
}

void Front::SendRegions(Client& client) {
    auto answer = Start(FromFront::Regions);
    answer.Whole(int64_t(settings.otherRegions.size() + 1));
    answer.Text(settings.region);
    answer.Text("");  // the client knows where it found us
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
    client.scope = scope;
    client.name = client.userId = userId;
    client.known = true;
    client.Send(Start(FromFront::LoggedIn));
}

void Front::Refuse(Client& client, int code, std::string_view text) {
    auto answer = Start(FromFront::Refused);
    answer.Whole(code);
    answer.Text(text);
    client.Send(answer);
}

// --- Lobby ---

void Front::JoinLobby(Client& client) {
    Lobby& lobby = lobbies[client.scope];
    TellChanges(client.scope, lobby);
    Charge(client, double(lobby.listed.size()));
    client.inLobby = true;
    lobby.clients.insert(&client);
    client.Send(Start(FromFront::JoinedLobby));
    size_t left = lobby.listed.size();
    auto next = lobby.listed.begin();
    do {
        const size_t now = std::min<size_t>(left, roomsInMessage);
        left -= now;
        auto list = Start(FromFront::Rooms);
        list.Byte(left > 0);
        list.Count(now);
        for (size_t i = 0; i < now; ++i, ++next)
            WriteRoom(list, *next, &rooms.at(InScope(client.scope, *next)).summary);
        client.Send(list);
    } while (left > 0);
}

void Front::TellChanges(const std::string& scope, Lobby& lobby) {
    WireWriter changes;
    int count = 0;
    auto tell = [&] {
        if (count == 0) return;
        auto list = Start(FromFront::Rooms);
        list.Byte(false);
        list.Count(count);
        list.Raw(changes.bytes);
        for (Client* client : lobby.clients) client->Send(list);
        changes.bytes.clear();
        count = 0;
    };
    for (auto& name : lobby.changed) {
        auto room = rooms.find(InScope(scope, name));
        const bool listed = room != rooms.end() && IsListed(room->second.summary);
        if (listed)
            lobby.listed.insert(name);
        else if (!lobby.listed.erase(name))
            continue;
        WriteRoom(changes, name, listed ? &room->second.summary : nullptr);
        if (++count == roomsInMessage) tell();
    }
    tell();
    lobby.changed.clear();
}

void Front::Turn() {
    if (Now() < lobbyToldAt + lobbyInterval) return;
    lobbyToldAt = Now();
    for (auto& [scope, lobby] : lobbies) TellChanges(scope, lobby);
    std::erase_if(lobbies, [](auto& entry) { return entry.second.clients.empty() && entry.second.listed.empty(); });
}

void Front::RoomChanged(const RoomSummary& summary) {
    auto room = rooms.find(summary.room);
    if (room == rooms.end()) return;
    room->second.summary = summary;
    lobbies[ScopeOf(summary.room)].changed.insert(NameOf(summary.room));
}

void Front::RoomEnded(const std::string& room) {
    rooms.erase(room);
    lobbies[ScopeOf(room)].changed.insert(NameOf(room));
}

void Front::UserLeft(const std::string& name, const std::string& room) {
    auto user = users.find(name);
    if (user == users.end() || user->second.room != NameOf(room)) return;
    user->second.room.clear();
    if (!user->second.client) users.erase(user);
}

void Front::FindFriends(Client& client, WireReader& message) {
    const auto names = Names(message);
    auto answer = Start(FromFront::Friends);
    answer.Whole(int64_t(names.size()));
    for (auto& name : names) {
        auto user = users.find(InScope(client.scope, name));
        answer.Text(name);
        answer.Byte(user != users.end());
        answer.Text(user != users.end() ? user->second.room : "");
    }
    client.Send(answer);
}

// --- Rooms ---

void Front::CreateRoom(Client& client, WireReader& message) {
    Ticket ticket;
    ticket.create = true;
    auto& options = ticket.options;
    options.name = Name(message);
    const std::string password = message.Text(protocol::longestName);
    options.capacity = message.Int(0, 255);
    options.open = message.Byte();
    options.visible = message.Byte();
    options.properties = message.Table();
    options.lobbyKeys = message.List();
    if (options.name.empty()) throw MalformedMessage("a room has no name");
    Charge(client, requestCost);

    ticket.room = InScope(client.scope, options.name);
    if (rooms.contains(ticket.room))
        return Refuse(client, RealtimeError::RoomExists, "A room with this name exists already");
    const auto made = std::count_if(rooms.begin(), rooms.end(), [&](auto& room) {
        return room.second.maker == client.userId && ScopeOf(room.first) == client.scope;
    });
    if (made >= settings.limits.roomsPerUser)
        return Refuse(client, RealtimeError::TooMuch, "This user has made too many rooms");

    RoomEntry& room = rooms[ticket.room];
    room.host = roomHosts[nextHost++ % roomHosts.size()];
    room.maker = client.userId;
    room.passwordDigest = PasswordDigest(password);
    room.summary.room = ticket.room;
    SendToRoom(client, *room.host, std::move(ticket));
}

void Front::JoinRoom(Client& client, WireReader& message) {
    Ticket ticket;
    ticket.room = InScope(client.scope, Name(message));
    const std::string password = message.Text(protocol::longestName);
    Charge(client, requestCost);
    auto room = rooms.find(ticket.room);
    if (room == rooms.end() || !room->second.summary.open)
        return Refuse(client, RealtimeError::RoomNotFound, "The room does not exist or is closed");
    const auto& summary = room->second.summary;
    if (summary.capacity > 0 && summary.players >= summary.capacity)
        return Refuse(client, RealtimeError::RoomFull, "The room is full");
    if (!MatchesPassword(password, room->second.passwordDigest))
        return Refuse(client, RealtimeError::WrongPassword, "The password is wrong");
    SendToRoom(client, *room->second.host, std::move(ticket));
}

void Front::SendToRoom(Client& client, RoomHost& host, Ticket ticket) {
    ticket.code = RandomCode();
    ticket.userId = client.userId;
    ticket.user = InScope(client.scope, client.userId);
    users[ticket.user].room = NameOf(ticket.room);
    auto answer = Start(FromFront::EnterRoom);
    answer.Count(host.Port());
    answer.Text(ticket.code);
    host.Post([&host, ticket = std::move(ticket)] { host.Expect(ticket); });
    client.Send(answer);
}

// --- Chat ---

void Front::LoginToChat(Client& client, WireReader& message) {
    const std::string application = Name(message), version = Name(message);
    client.scope = application + "\n" + version;
    client.name = client.nickname = Name(message);
    if (client.nickname.empty()) throw MalformedMessage("it gave no nickname");
    client.known = true;
    client.Send(Start(FromFront::ChatLoggedIn));
}

void Front::ChangeChannels(Client& client, WireReader& message, bool subscribe) {
    const auto names = Names(message);
    for (auto& name : names) {
        const std::string channel = InScope(client.scope, name);
        if (subscribe) {
            if (client.channels.size() >= protocol::mostListed) throw MalformedMessage("it listens to too much");
            client.channels.insert(channel);
            channels[channel].insert(&client);
        } else if (client.channels.erase(channel)) {
            auto members = channels.find(channel);
            members->second.erase(&client);
            if (members->second.empty()) channels.erase(members);
        }
    }
    auto answer = Start(subscribe ? FromFront::ChatSubscribed : FromFront::ChatUnsubscribed);
    answer.Whole(int64_t(names.size()));
    for (auto& name : names) answer.Text(name);
    client.Send(answer);
}

void Front::Publish(Client& client, WireReader& message) {
    const std::string channel = Name(message);
    auto members = channels.find(InScope(client.scope, channel));
    if (members == channels.end()) return;
    auto text = Start(FromFront::ChatMessage);
    text.Text(channel);
    text.Text(client.nickname);
    text.Text(message.Text());
    for (Client* member : members->second) member->Send(text);
}

}  // namespace room_server
