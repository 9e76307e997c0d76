#pragma once

#include <map>
#include <set>
#include <unordered_map>

#include "engine/net/RealtimeRecords.h"
#include "room_server/Host.h"

namespace room_server {

class RoomHost;

// What the front tells a room host about a client that is on its way there.
struct Ticket {
    std::string code;  // random; the client shows it
    std::string userId;
    std::string user;     // the same with its scope
    std::string room;     // with its scope
    bool create = false;  // with these options
    engine::RoomOptions options;
};

// What a room host tells the front about a room.
struct RoomSummary {
    std::string room;  // with its scope
    int players = 0;
    int capacity = 0;
    bool open = true, visible = true;
    engine::ValueTable shown;  // the properties for the lobby
};

// Where clients arrive: names the regions, lists the rooms, sends clients to them, and carries the chat. It admits
// users, so that nobody else can speak in a user's name while he is here.
//
// Clients of one application and version form a scope and see nothing of others.
class Front : public Host {
public:
    Front(const Settings& settings, std::vector<RoomHost*> roomHosts);

    // From the room hosts, through Post.
    void RoomChanged(const RoomSummary& summary);
    void RoomEnded(const std::string& room);
    void UserLeft(const std::string& user, const std::string& room);

protected:
    std::unique_ptr<Peer> NewPeer() override;
    void Receive(Peer& from, WireReader& message, bool reliable) override;
    void Left(Peer& peer) override;
    void Turn() override;

private:
    struct Client : Peer {
        std::string scope, userId, nickname;
        bool inLobby = false;
        std::set<std::string> channels;
    };
    struct User {
        std::string key;  // whoever shows it is this user
        Client* client = nullptr;
        std::string room;  // where he is, or is going
    };
    struct RoomEntry {
        RoomSummary summary;
        RoomHost* host = nullptr;
        std::string maker;
        std::string passwordDigest;
    };
    // The lobby of a scope.
    struct Lobby {
        std::set<Client*> clients;
        std::set<std::string> listed;   // the rooms that these clients know
        std::set<std::string> changed;  // since they were last told
    };

    void SendRegions(Client& client);
    void Login(Client& client, WireReader& message);
    void JoinLobby(Client& client);
    void TellChanges(const std::string& scope, Lobby& lobby);
    void FindFriends(Client& client, WireReader& message);
    void CreateRoom(Client& client, WireReader& message);
    void JoinRoom(Client& client, WireReader& message);
    void SendToRoom(Client& client, RoomHost& host, Ticket ticket);
    void Refuse(Client& client, int code, std::string_view text);
    void LoginToChat(Client& client, WireReader& message);
    void ChangeChannels(Client& client, WireReader& message, bool subscribe);
    void Publish(Client& client, WireReader& message);

    std::vector<RoomHost*> roomHosts;
    size_t nextHost = 0;
    std::unordered_map<std::string, User> users;                  // by scope and user id
    std::unordered_map<std::string, RoomEntry> rooms;             // by scope and name
    std::map<std::string, Lobby> lobbies;                         // by scope
    std::unordered_map<std::string, std::set<Client*>> channels;  // by scope and name
    double lobbyToldAt = 0;
};

}  // namespace room_server
