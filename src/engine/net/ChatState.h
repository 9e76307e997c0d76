#pragma once

#include "engine/net/ChatClient.h"
#include "engine/net/RealtimeSession.h"

namespace engine {

// What stands behind a ChatClient. It outlives the client until the report that destroyed it is over.
struct ChatClient::State {
    State(ChatListener& listener, std::weak_ptr<RealtimeClient::Session> session)
        : listener(&listener), session(std::move(session)) {}

    // The session, while it is in a room.
    std::shared_ptr<RealtimeClient::Session> InRoom() const {
        auto alive = session.lock();
        return alive && alive->connection && alive->state == ClientState::InRoom ? alive : nullptr;
    }

    // Tells what has come about since the last frame.
    void Step();
    void Hear(const Player& sender, const std::string& text);
    void BeforeLeaving();  // the room, of one's own will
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
