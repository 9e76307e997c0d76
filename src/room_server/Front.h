#pragma once

#include <map>
#include <set>
#include <unordered_map>

#include "engine/net/RealtimeRecords.h"
#include "room_server/Host.h"

namespace room_server {

class RoomHost;

// Tells a room host about a client that is on its way there.
struct Ticket {
    std::string code;  // random; the client shows it to the room host
    std::string userId;
    std::string user;     // the user id with its scope
    std::string key;      // the user's secret: he is recognised by it when he comes back
    std::string room;     // name of the room, with its scope
    uint64_t roomId = 0;  // a later room may have the same name
    bool create = false;  // creates the room, with these options
    engine::RoomOptions options;
};

// The state of a room, as its host tells the front.
struct RoomSummary {
    std::string room;  // name of the room, with its scope
    uint64_t id = 0;
    int players = 0;
    int capacity = 0;
    bool open = true, visible = true;
    engine::ValueTable shown;  // the properties for the lobby
};

// The port where clients arrive: names the regions, lists the rooms, and sends clients to them. It also logs users in.
// Nobody else can use the id of a user who is here, or who has left a short time ago.
//
// Clients of one application and version form a scope and see nothing of others.
class Front : public Host {
public:
    Front(const Settings& settings, Common& common, std::vector<RoomHost*> roomHosts);

    // Called by the room hosts, through Post.
    void RoomChanged(const RoomSummary& summary);
    void RoomEnded(const std::string& room, uint64_t id);
    void UserLeft(const std::string& user, const std::string& room);

protected:
    std::unique_ptr<Peer> NewPeer() override;
    void Receive(Peer& from, WireReader& message, bool reliable) override;
    void Left(Peer& peer) override;
    void Turn() override;

private:
    struct Client : Peer {
        std::string scope, userId;
        bool inLobby = false, askedRegions = false;
        uint64_t request = 0;  // number of the request to create or join a room; 0: none
    };
    struct User {
        std::string key;  // the user's secret: clients must send it to log in as him
        Client* client = nullptr;
        std::vector<std::string> rooms;  // rooms that he is in or on his way to; friends see the last
        uint32_t address = 0;
        double leftAt = 0;

        bool IsHere() const { return client || !rooms.empty(); }
    };
    // A user who has left: nobody else can take his id for a while.
    struct Absent {
        std::string user;
        double since;
    };
    struct RoomEntry {
        RoomSummary summary;
        RoomHost* host = nullptr;
        std::string maker;  // the user id with its scope
        uint32_t address = 0;
        std::string passwordDigest;
        Budget changes;  // how many changes of the room the lobby may still be told
        double toldAt = 0;
        bool IsPublic() const { return summary.visible && passwordDigest.empty(); }
        bool IsEntered() const { return summary.players > 0; }  // the player who made it has arrived
    };
    // A request to create or join a room, which waits until its address may try. Passwords are checked on another
    // thread.
    struct Request {
        uint64_t number;
        uint32_t address;
        Ticket ticket;
        std::string password;
        double askedAt;
    };
    // The newest room of a kind, which is forgotten soon after it was made.
    struct NewRoom {
        std::string name;  // with its scope
        double madeAt;
    };
    // The lobby of a scope.
    struct Lobby {
        std::set<Client*> clients;
        std::set<std::string> listed;   // the rooms that these clients know
        std::set<std::string> changed;  // rooms that changed since the clients were last told
        Budget bytes;                   // how many bytes they may still be told
        // For each address that has made rooms: the value of `told` when the clients last heard of one.
        std::unordered_map<uint32_t, uint64_t> heardOf;
        uint64_t told = 0;  // number of changes that they have been told
    };

    void SendRegions(Client& client);
    void Login(Client& client, WireReader& message);
    void JoinLobby(Client& client);
    void TellChanges(const std::string& scope, Lobby& lobby);
    void TakeLeave(const std::string& name, User& user);
    void ForgetAbsent();
    void FindFriends(Client& client, WireReader& message);
    void CreateRoom(Client& client, WireReader& message);
    void JoinRoom(Client& client, WireReader& message);
    void Ask(Client& client, Ticket ticket, std::string password);
    bool Begin(Request& request);  // false: it has to wait
    RoomEntry* FindNewRoomLike(const Ticket& ticket);
    void Create(Client& client, Ticket ticket, std::string passwordDigest);
    void Join(Client* client, const Request& request, bool rightPassword);
    void SendToRoom(Client& client, RoomEntry& room, Ticket ticket);
    void EndRequest(Client& client);
    void Refuse(Client& client, int code, std::string_view text);

    std::vector<RoomHost*> roomHosts;
    size_t nextHost = 0;
    std::unordered_map<std::string, User> users;              // by scope and user id
    std::unordered_map<uint32_t, std::deque<Absent>> absent;  // by address, the first to leave first
    std::unordered_map<std::string, RoomEntry> rooms;         // by scope and name
    std::unordered_map<std::string, NewRoom> newRooms;        // by scope and kind
    std::map<std::string, Lobby> lobbies;                     // by scope
    double lobbyToldAt = 0;
    uint64_t lastRoom = 0, lastRequest = 0;
    std::deque<Request> requests;                      // requests that wait for the turn of their address
    std::unordered_map<uint64_t, Client*> requesters;  // by the number of the request, while they are here
};

}  // namespace room_server
