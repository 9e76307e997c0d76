#pragma once

#include <atomic>
#include <memory>
#include <thread>

#include "room_server/Settings.h"

namespace room_server {

class Front;
class RoomHost;
struct Common;

// The server that keeps the online rooms: name server, lobby, rooms and chat of one region. It runs as a program of
// its own or inside the game.
class RoomServer {
public:
    explicit RoomServer(Settings settings = {});
    ~RoomServer();  // stops it
    RoomServer(const RoomServer&) = delete;

    // Opens the ports; throws when one is taken. Then either Start, or Step again and again.
    void Open();
    void Start();
    void Stop();
    // Handles all that has come, on the calling thread.
    void Step();
    uint16_t Port() const;  // where clients connect
    int Clients() const;    // number of clients that are connected now

private:
    Settings settings;
    std::unique_ptr<Common> common;
    std::vector<std::unique_ptr<RoomHost>> roomHosts;
    std::unique_ptr<Front> front;
    std::vector<std::thread> threads;
    std::atomic<bool> running = false;
};

}  // namespace room_server
