#pragma once

#include "engine/base/World.h"
#include "engine/net/Line.h"

namespace engine {

class Connection;
class RealtimeClient;

// Something that talks over the network in every frame.
class NetworkUser {
public:
    virtual ~NetworkUser() = default;
    virtual void ReceiveMessages() = 0;
    virtual void SendMessages() = 0;  // at the end of the frame
};

// Lets the realtime clients of a world receive and send in every frame.
class Network : public WorldModule {
public:
    static Network& Current() { return World::Current().Module<Network>(); }
    Network();
    ~Network() override;

    LineQuality line;  // of all connections of this world

    RealtimeClient& Own();  // the game's client
    void Join(std::weak_ptr<NetworkUser> user) { users.push_back(std::move(user)); }
    // Closes a connection that its client no longer uses, once it has sent what is queued.
    void Finish(std::unique_ptr<Connection> connection);

    void ReceiveMessages() override;
    void EndFrame() override;
    bool HasOpenWork() const override { return !finishing.empty(); }

private:
    struct Finishing {
        std::unique_ptr<Connection> connection;
        double until;
    };
    void ForUsers(void (NetworkUser::*turn)());

    std::vector<std::weak_ptr<NetworkUser>> users;
    std::vector<Finishing> finishing;
    std::unique_ptr<RealtimeClient> own;
};

}  // namespace engine
