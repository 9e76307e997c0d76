#include "support/TestRoom.h"

#include <gtest/gtest.h>

#include "engine/net/Network.h"

using namespace engine;

namespace {

room_server::Settings ForTests(room_server::Settings settings, const double& time) {
    settings.address = "127.0.0.1";
    settings.port = 0;
    settings.threads = 1;
    settings.clientsPerThread = 64;
    settings.clock = [&time] { return time; };
    return settings;
}

}  // namespace

TestRoom::TestRoom(int players, room_server::Settings settings) : server(ForTests(std::move(settings), time)) {
    server.Open();
    for (int i = 0; i < players; ++i) AddPlayer();
}

TestRoom::~TestRoom() {
    while (!worlds.empty()) worlds.pop_back();
}

int TestRoom::AddPlayer() {
    const int player = Players();
    worlds.push_back(std::make_unique<TestWorld>());
    auto& settings = Client(player).settings;
    (*this)[player].Module<Network>().line.seed = uint64_t(player) + 1;
    settings.server = Address();
    settings.appId = "test";
    settings.userId = "user " + std::to_string(player);
    settings.keepAliveInBackground = 0;
    Client(player).Me().SetNickname("Player " + std::to_string(player));
    return player;
}

RealtimeClient& TestRoom::Client(int player) {
    auto as = As(player);
    return Realtime();
}

void TestRoom::SetLine(int player, double delay, double jitter, double loss) {
    LineQuality& line = (*this)[player].Module<Network>().line;
    line = {delay, jitter, loss, line.seed};
}

void TestRoom::Step(double seconds) {
    time += seconds;
    for (auto& world : worlds) world->Step(seconds);
    server.Step();
}

void TestRoom::RunSeconds(double seconds) {
    for (const double end = time + seconds; time < end - 1e-9;) Step();
}

void TestRoom::PassSeconds(double seconds) {
    for (const double end = time + seconds; time < end - 1e-9;) Step(std::min(0.05, end - time));
}

bool TestRoom::RunUntil(const std::function<bool()>& condition, double seconds) {
    for (const double end = time + seconds; time < end; Step())
        if (condition()) return true;
    return condition();
}

void TestRoom::Settle() {
    double slowest = 0;
    for (auto& world : worlds) slowest = std::max(slowest, world->Module<Network>().line.Slowest());
    RunSeconds(0.3 + 2 * slowest);
}

void TestRoom::Connect(int player) {
    auto as = As(player);
    Realtime().Connect();
    if (!RunUntil([&] { return Client(player).IsOnMaster(); })) throw std::runtime_error("a player cannot connect");
}

void TestRoom::Join(const RoomOptions& options) {
    bool exists = false;
    for (int player = 0; player < Players(); ++player) exists |= Client(player).InRoom();
    for (int player = 0; player < Players(); ++player) {
        RealtimeClient& client = Client(player);
        if (client.InRoom()) continue;
        if (!client.IsOnMaster()) Connect(player);
        auto as = As(player);
        if (std::exchange(exists, true))
            client.JoinRoom(options.name, options.password);
        else
            client.CreateRoom(options);
        if (!RunUntil([&] { return client.InRoom(); })) throw std::runtime_error("a player cannot enter the room");
    }
    Settle();
}
