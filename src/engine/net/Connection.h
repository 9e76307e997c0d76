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

// A client's connection to one port of a room server. The constructor begins to connect, in the current world.
class Connection {
public:
    // `server` is "host:port". A thread keeps the connection up for `keepAlive` seconds after the last Receive.
    Connection(std::string server, float keepAlive);
    ~Connection();  // closes at once; messages that were not sent are lost
    Connection(const Connection&) = delete;

    const std::string& Server() const { return server; }
    bool IsOpen() const { return state == State::Open; }
    bool IsClosed() const { return state == State::Closed; }
    DisconnectCause Cause() const { return cause; }    // why it was closed
    bool WasOneTooMany() const { return oneTooMany; }  // the server allows no more from this address
    int RoundTripTime() const;                         // milliseconds

    struct Message {
        Bytes data;
        double serverTime;  // when the server sent it, by its clock
    };
    std::deque<Message> received;  // in order; the reader removes what it has read
    void Receive();

    // Whether the line is so busy that messages still wait on this side.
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
    // Delivers packets whose simulated delay is over (see LineQuality).
    void EmptyLines(double now);
    void KeepAlive(float seconds);
    // Called whenever the connection gets time to work.
    void NoticeSleep();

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
    double uploaded = 0;              // time at which a line with a slow upload has sent everything

    mutable std::mutex mutex;  // guards host and peer, which the background thread also uses
    std::condition_variable wake;
    std::thread background;
    bool stopping = false;
    int unattended = 0;                 // turns of the background thread since the last Receive
    uint32_t workedAt = 0, wokeAt = 0;  // by TimeWithSleep; `wokeAt` is 0 before the first long sleep
};

}  // namespace engine
