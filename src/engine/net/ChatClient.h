#pragma once

#include <memory>
#include <string>

#include "engine/net/RealtimeRecords.h"

namespace engine {

class Player;

// What a chat client tells, each in a later frame than it was asked for.
class ChatListener {
public:
    virtual ~ChatListener() = default;
    virtual void OnChatConnected() {}
    virtual void OnChatDisconnected(DisconnectCause) {}
    virtual void OnChatState(const std::string& /*state*/) {}
    virtual void OnSubscribed() {}
    // Also at once when this player leaves the room: what is published here still goes out.
    virtual void OnUnsubscribed() {}
    // One text of one player of the room; they come in the order in which the server got them, the own ones too. They
    // are as he typed them: see AsTyped.
    virtual void OnChatMessage(const Player& /*sender*/, const std::string& /*text*/) {}
};

// The text chat of a room. It goes over the connection of the world's realtime client, so only who is in the room takes
// part. Whoever talks too much is refused for a while (RealtimeListener::OnRefused).
class ChatClient {
public:
    explicit ChatClient(ChatListener& listener);
    ~ChatClient();
    ChatClient(const ChatClient&) = delete;

    bool Connect();  // in a room; it ends with the room
    void Disconnect();
    bool IsConnected() const;

    // Whether this player hears the others.
    bool Subscribe();
    bool Unsubscribe();
    bool Publish(const std::string& text);

private:
    friend class RealtimeClient;
    struct State;
    std::shared_ptr<State> state;
};

}  // namespace engine
