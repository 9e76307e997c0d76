#pragma once

#include <memory>
#include <vector>

#include "engine/net/RealtimeClient.h"
#include "room_server/RoomServer.h"
#include "support/TestWorld.h"

// A room server and the worlds of several players in one process. A step gives each of them a frame in turn, and all
// clocks agree, so that a test runs as fast as the machine and repeats exactly.
//
// Functions such as Realtime() and Input() work in the current world. To let a player act, make his world the current
// one with `auto as = room.As(0);`.
class TestRoom {
public:
    explicit TestRoom(int players, room_server::Settings settings = {});
    ~TestRoom();

    TestWorld& operator[](int player) { return *worlds[player]; }
    engine::World::Scope As(int player) { return engine::World::Scope(*worlds[player]); }
    engine::RealtimeClient& Client(int player);
    int Players() const { return int(worlds.size()); }
    // Adds a player, who is not connected yet. Returns his index.
    int AddPlayer();
    // Makes the player's line worse from now on, in both directions: see LineQuality. The same packets are late or lost
    // in every run.
    void SetLine(int player, double delay, double jitter = 0, double loss = 0);

    // Connects all players and brings them into one room, in their order: player 0 is the host and has number 1.
    void Join(const engine::RoomOptions& options = {.name = "room"});
    void Connect(int player);  // to the master server

    void Step(double seconds = 1.0 / 60);
    void RunSeconds(double seconds);
    // Runs frames of 1/20 s, for long stretches of a match of which only the end matters.
    void PassSeconds(double seconds);
    // Steps until the condition holds, at most this long. Returns whether it holds.
    bool RunUntil(const std::function<bool()>& condition, double seconds = 10);
    // Runs until everything that was sent has surely arrived.
    void Settle();

    room_server::RoomServer& Server() { return server; }
    std::string Address() const { return "127.0.0.1:" + std::to_string(server.Port()); }

private:
    double time = 0;
    room_server::RoomServer server;
    std::vector<std::unique_ptr<TestWorld>> worlds;
};
