#pragma once

#include <enet/enet.h>

#include <functional>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <vector>

#include "engine/net/Protocol.h"
#include "engine/net/Wire.h"
#include "room_server/Settings.h"

namespace room_server {

using engine::Bytes;
using engine::WireReader;
using engine::WireWriter;
namespace protocol = engine::protocol;

// A connected client, as one host sees it. What is sent to it leaves in few large packets at the end of the turn.
class Peer {
public:
    virtual ~Peer() = default;

    void Send(std::span<const uint8_t> message, bool reliable = true);
    void Send(const WireWriter& message, bool reliable = true) { Send(message.bytes, reliable); }

    std::string name = "a client without a name";  // for the log
    bool known = false;                            // it said who it is

private:
    friend class Host;
    void SendPacket(bool reliable);

    class Host* host = nullptr;
    ENetPeer* connection = nullptr;
    Bytes queued[protocol::Channels];
    bool waiting = false;  // in the host's list of peers with something queued
    bool closed = false;
    double connectedAt = 0, countedAt = 0;
    double messagesLeft = 0, bytesLeft = 0;
};

// A port with its clients, worked by one thread. Only Post may be called from others.
class Host {
public:
    Host(const Settings& settings, uint16_t port, int clients);
    virtual ~Host();  // tells its clients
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
    // For requests that cost the server more than a message does.
    void Charge(Peer& peer, double messages);
    double Now() const { return now; }
    const Settings& settings;

private:
    friend class Peer;
    void Handle(const ENetEvent& event);
    void ReceivePacket(Peer& peer, const ENetPacket& packet, bool reliable);
    void DropStrangers();

    ENetHost* connections;
    std::vector<Peer*> waiting;
    double now = 0, strangersSoughtAt = 0;
    std::mutex mutex;
    std::vector<std::function<void()>> posted;
};

}  // namespace room_server
