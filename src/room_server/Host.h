#pragma once

#include <enet/enet.h>

#include <atomic>
#include <deque>
#include <functional>
#include <limits>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/net/Protocol.h"
#include "engine/net/Wire.h"
#include "room_server/Complaints.h"
#include "room_server/FairShare.h"
#include "room_server/Origin.h"
#include "room_server/Password.h"
#include "room_server/Settings.h"

namespace room_server {

using engine::Bytes;
using engine::WireReader;
using engine::WireWriter;
namespace protocol = engine::protocol;

// Shared by all ports of a server. Any thread may use it.
struct Common {
    explicit Common(const Limits& limits)
        : stored(limits.allStoredBytes), unread(limits.unreadBytes), complaints(limits.logLinesPerMinute) {}
    FairShare stored;  // bytes for later joiners, of all rooms
    FairShare unread;  // bytes that wait for clients which read slowly
    Complaints complaints;
    PasswordThread passwords;
    std::atomic<int> clients = 0;  // number of clients that are connected now
};

// A client that is connected to this host. Messages to it leave in few large packets, at the end of the step.
class Peer {
public:
    virtual ~Peer() = default;

    void Send(std::span<const uint8_t> message, bool reliable = true);
    void Send(const WireWriter& message, bool reliable = true) { Send(message.bytes, reliable); }

    std::string name = "a client without a name";  // for the log
    // Time at which it is dropped; forGood once it has logged in or entered a room.
    double mayStayUntil = 0;
    const char* whyNotLonger = "it did not say what it came for";
    uint32_t farewell = protocol::closedByServer;  // reason that the client is told
    static constexpr double forGood = std::numeric_limits<double>::infinity();
    Origin& From() const { return *origin; }
    // Time since which the client has confirmed nothing; infinite if nothing is left to confirm.
    double SilentSince() const { return underWay > 0 ? answeredAt : forGood; }
    int Ping() const { return connection ? int(connection->roundTripTime) : 0; }  // milliseconds

protected:
    // Holds back reliable messages until CatchUp has written everything. For content that is too long to be written for
    // each client at once.
    void BeginCatchingUp();
    // Writes the next messages, about a packet full. False when there are no more.
    virtual bool CatchUp(WireWriter&) { return false; }
    virtual void Said(size_t) {}  // called with the bytes that it has sent
    // Whether its next packets have to wait because others need their share.
    virtual bool MustLetOthersSpeak() { return false; }

private:
    friend class Host;
    void SendPacket(bool reliable);
    void Ship(std::span<const uint8_t> packet);
    bool Answers() const;
    void ShipHeld();
    void CountUnread(size_t packet, bool waits);
    void ForgetHeld();

    class Host* host = nullptr;
    Origin* origin = nullptr;
    ENetPeer* connection = nullptr;  // null once it is closed
    Bytes queued[protocol::Channels];
    bool waiting = false;  // in the host's list of peers with something queued
    bool closed = false;   // nothing is sent to it or taken from it any more

    // A packet from the client that the host has not handled yet.
    struct Packet {
        ENetPacket* content;  // null: the client has left
        bool reliable;
        double cameAt;
        size_t read = 0;  // bytes of it that have been handled
    };
    std::deque<Packet> packets;
    int turns = 0;         // entries of this client in Origin::turns
    int turnsToCome = 0;   // entries that the client gets back after a wait
    bool isPaced = false;  // the client sent more than it may, and waits
    Budget messages, bytes;

    // The network layer gets only as much as it can send soon.
    size_t underWay = 0;    // bytes there that the client has not confirmed
    double answeredAt = 0;  // when it last confirmed some of them, or the first left
    struct Held {
        Bytes bytes;
        double since;
    };
    std::deque<Held> held;  // packets that wait until less is under way
    size_t unread = 0;      // bytes under way and held
    bool isSlow = false;    // in the host's list of those with packets that wait
    bool catchingUp = false;
};

// A port with its clients, worked by one thread. Only Post may be called from others.
//
// Each address gets its turn: however much one of them sends, the others wait a few milliseconds at most.
class Host {
public:
    Host(const Settings& settings, Common& common, uint16_t port, int clients);
    virtual ~Host();  // disconnects its clients
    Host(const Host&) = delete;

    uint16_t Port() const { return connections->address.port; }
    // Handles what has come, after waiting for it at most this long.
    void Step(int milliseconds);
    void Post(std::function<void()> function);

protected:
    virtual std::unique_ptr<Peer> NewPeer() = 0;
    virtual void Receive(Peer& from, WireReader& message, bool reliable) = 0;
    virtual void Left(Peer& peer) = 0;
    virtual void Turn() {}  // once a step, after all messages

    void Drop(Peer& peer, std::string_view reason);
    // For requests that cost the server more than a message does. The client's next ones wait accordingly.
    void Charge(Peer& peer, double messages);
    void Complain(const Peer& peer, const std::string& text);
    double Now() const { return now; }
    Origin& From(uint32_t address);

    const Settings& settings;
    Common& common;

private:
    friend class Peer;
    void Handle(const ENetEvent& event);
    void Add(const ENetEvent& event);
    void Queue(Peer& peer, ENetPacket* content, bool reliable);
    void Work();
    void WorkOn(Origin& origin);
    bool Read(Peer& peer, Peer::Packet& packet);
    void Forget(Peer& peer, Peer::Packet& packet);
    bool MustWait(Peer& peer);
    void EndWaits();
    void Close(Peer& peer);
    void LookAfterConnections();
    void UsePlaces(size_t used);
    void DropWhoReadsTooLittle();

    ENetHost* connections;
    std::vector<std::unique_ptr<Peer>> peers;
    std::unordered_map<uint32_t, Origin> origins;
    std::deque<Origin*> busy;  // origins with packets to handle, in the order of their turns
    double spent = 0;          // charges since the clock was read, in messages
    std::vector<Peer*> waiting, slow, paced;
    std::vector<Origin*> toCount;  // origins whose `unread` has changed
    struct Opening {
        uint32_t id = 0;
        double since = 0;
    };
    std::vector<Opening> openings;  // by the place of the connection, while it is half open
    double now = 0, lookedAt = 0;
    std::mutex mutex;
    std::vector<std::function<void()>> posted;
};

}  // namespace room_server
