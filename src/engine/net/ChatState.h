#pragma once

#include "engine/net/ChatClient.h"
#include "engine/net/RealtimeSession.h"

namespace engine {

// The state of a ChatClient. If a listener destroys the client during a report, this lives until the report has ended.
struct ChatClient::State {
    State(ChatListener& listener, std::weak_ptr<RealtimeClient::Session> session)
        : listener(&listener), session(std::move(session)) {}

    // The client's session; null outside a room.
    std::shared_ptr<RealtimeClient::Session> InRoom() const {
        auto alive = session.lock();
        return alive && alive->connection && alive->state == ClientState::InRoom ? alive : nullptr;
    }

    // Called once a frame: reports what has changed.
    void Step();
    void Hear(const Player& sender, const std::string& text);
    void BeforeLeaving();  // before this player leaves the room by choice
    void Closed(DisconnectCause why);

    template <class F> void Tell(F report) {
        if (!listener) return;
        try {
            report(*listener);
        } catch (...) {
            Log::Exception("a chat listener", std::current_exception());
        }
    }

    ChatListener* listener;  // null once the client is gone
    std::weak_ptr<RealtimeClient::Session> session;
    enum { Disconnected, Connecting, Connected, Disconnecting } stage = Disconnected;
    DisconnectCause cause = DisconnectCause::OwnWish;
    bool isSubscribed = false;
    bool wantsToHear = false;
};

}  // namespace engine
