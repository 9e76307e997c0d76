#include "room_server/RoomServer.h"

#include <chrono>

#include "room_server/Front.h"
#include "room_server/RoomHost.h"

namespace room_server {

RoomServer::RoomServer(Settings wanted) : settings(std::move(wanted)) {
    if (!settings.clock) {
        settings.clock = [start = std::chrono::steady_clock::now()] {
            return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
        };
    }
    if (settings.threads <= 0) settings.threads = std::max(1, int(std::thread::hardware_concurrency()));
}

RoomServer::~RoomServer() { Stop(); }

void RoomServer::Open() {
    common = std::make_unique<Common>(settings.limits);
    std::vector<RoomHost*> hosts;
    for (int i = 0; i < settings.threads; ++i) {
        const int port = settings.port ? settings.port + 1 + i : 0;
        hosts.push_back(roomHosts.emplace_back(std::make_unique<RoomHost>(settings, *common, port)).get());
    }
    front = std::make_unique<Front>(settings, *common, hosts);
    for (RoomHost* host : hosts) host->SetFront(*front);
}

void RoomServer::Start() {
    if (!front) Open();
    running = true;
    common->passwords.Start();
    auto work = [this](Host& host) {
        while (running) host.Step(5);
    };
    threads.emplace_back(work, std::ref<Host>(*front));
    for (auto& host : roomHosts) threads.emplace_back(work, std::ref<Host>(*host));
}

void RoomServer::Stop() {
    running = false;
    for (auto& thread : threads) thread.join();
    threads.clear();
    if (common) common->passwords.Stop();
    front.reset();
    roomHosts.clear();
}

void RoomServer::Step() {
    common->passwords.Step();
    front->Step(0);
    for (auto& host : roomHosts) host->Step(0);
}

uint16_t RoomServer::Port() const { return front->Port(); }

int RoomServer::Clients() const { return common->clients; }

}  // namespace room_server
