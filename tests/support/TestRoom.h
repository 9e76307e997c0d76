#pragma once

#include <memory>
#include <vector>

#include "engine/net/RealtimeClient.h"
#include "room_server/RoomServer.h"
#include "support/TestWorld.h"

// A room server and the worlds of several players in one process. A step gives each of them a frame in turn, and all
// clocks agree, so that a test runs as fast as the machine and repeats exactly.
//
// What belongs to a world works in the current one: say which player acts with `auto as = room.As(0);`.
class TestRoom {
public:
    explicit TestRoom(int players, room_server::Settings settings = {});
    ~TestRoom();

    TestWorld& operator[](int player) { return *worlds[player]; }
    engine::World::Scope As(int player) { return engine::World::Scope(*worlds[player]); }
    engine::RealtimeClient& Client(int player);
    int Players() const { return int(worlds.size()); }
    // One more player, who is not connected yet.
    int AddPlayer();
    // Makes his line worse from now on, in both directions: see LineQuality. The same packets are late or lost in every
    // run.
    void SetLine(int player, double delay, double jitter = 0, double loss = 0);

    // Brings all players who are not in it into one room, in their order: player 0 is the host and has number 1.
    void Join(const engine::RoomOptions& options = {.name = "room"});
    void Connect(int player);  // to the master server

    void Step(double seconds = 1.0 / 60);
    void RunSeconds(double seconds);
    // In frames of 1/20 s: for long stretches of a match of which only the end matters.
    void PassSeconds(double seconds);
    // Steps until the condition holds, at most this long. Answers whether it does.
    bool RunUntil(const std::function<bool()>& condition, double seconds = 10);
    // Until everything that was sent has surely arrived.
    void Settle();

    room_server::RoomServer& Server() { return server; }
    std::string Address() const { return "127.0.0.1:" + std::to_string(server.Port()); }

private:
    double time = 0;
    room_server::RoomServer server;
    std::vector<std::unique_ptr<TestWorld>> worlds;
};
