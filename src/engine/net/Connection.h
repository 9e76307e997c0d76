#pragma once

#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <thread>

#include "engine/net/Line.h"
#include "engine/net/RealtimeRecords.h"

struct _ENetHost;
struct _ENetPeer;

namespace engine {

// A client's connection to one port of a room server. It begins when it is made, and belongs to the current world.
class Connection {
public:
    // `server` is "host:port". It stays up for `keepAlive` seconds after the last Receive, in the background.
    Connection(std::string server, float keepAlive);
    ~Connection();  // at once; what has not been sent is lost
    Connection(const Connection&) = delete;

    const std::string& Server() const { return server; }
    bool IsOpen() const { return state == State::Open; }
    bool IsClosed() const { return state == State::Closed; }
    DisconnectCause Cause() const { return cause; }    // once it is closed
    bool WasOneTooMany() const { return oneTooMany; }  // from this address, for the server
    int RoundTripTime() const;                         // milliseconds

    struct Message {
        Bytes data;
        double serverTime;  // when it was sent
    };
    std::deque<Message> received;  // in order; whoever reads them takes them out
    void Receive();

    // Whether so much is under way that the rest has to wait.
    bool IsBehind() const;

    // Messages leave together with the next Send.
    void Queue(std::span<const uint8_t> message, bool reliable = true);
    void Send();
    // Sends what is queued and closes; Receive has to be called until it is closed.
    void Finish();

private:
    struct Lookup;
    enum class State { Opening, Open, Closed };

    void Open();
    void PassOn(int channel, std::span<const uint8_t> packet);  // to the server
    void Split(std::span<const uint8_t> packet);
    // Moves on what is under way on a bad line and has arrived by now.
    void EmptyLines(double now);
    void KeepAlive(float seconds);

    std::string server;
    State state = State::Opening;
    DisconnectCause cause = DisconnectCause::Other;
    std::shared_ptr<Lookup> lookup;  // of the server's address
    _ENetHost* host = nullptr;
    _ENetPeer* peer = nullptr;
    Bytes queued[2];
    bool finishing = false, oneTooMany = false;
    const LineQuality& quality;
    Line toServer[2], fromServer[2];  // by channel

    mutable std::mutex mutex;  // over host and peer, which the background thread also serves
    std::condition_variable wake;
    std::thread background;
    bool stopping = false;
    int unattended = 0;  // turns of the background thread since the last Receive
};

}  // namespace engine
