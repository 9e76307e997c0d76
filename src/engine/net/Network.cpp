#include "engine/net/Network.h"

#include "engine/net/Connection.h"
#include "engine/net/RealtimeClient.h"

namespace engine {

namespace {

constexpr double finishingSeconds = 3;

}  // namespace

Network::Network() = default;
Network::~Network() = default;

RealtimeClient& Network::Own() {
    if (!own) own = std::make_unique<RealtimeClient>();
    return *own;
}

RealtimeClient& Realtime() { return Network::Current().Own(); }

void Network::Finish(std::unique_ptr<Connection> connection) {
    if (!connection) return;
    connection->Finish();
    finishing.push_back({std::move(connection), Time().RealNow() + finishingSeconds});
}

void Network::ForUsers(void (NetworkUser::*turn)()) {
    for (size_t i = 0; i < users.size(); ++i)
        if (auto user = users[i].lock()) (user.get()->*turn)();
    std::erase_if(users, [](auto& user) { return user.expired(); });
}

void Network::ReceiveMessages() {
    for (auto& each : finishing) each.connection->Receive();
    std::erase_if(finishing, [](auto& each) { return each.connection->IsClosed() || Time().RealNow() > each.until; });
    ForUsers(&NetworkUser::ReceiveMessages);
}

void Network::EndFrame() { ForUsers(&NetworkUser::SendMessages); }

}  // namespace engine
