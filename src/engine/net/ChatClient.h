#pragma once

#include <memory>
#include <string>

#include "engine/net/RealtimeRecords.h"

namespace engine {

class Player;

// Receives the reports of a ChatClient, mostly in a later frame than the request.
class ChatListener {
public:
    virtual ~ChatListener() = default;
    virtual void OnChatConnected() {}
    virtual void OnChatDisconnected(DisconnectCause) {}
    virtual void OnChatState(const std::string& /*state*/) {}
    virtual void OnSubscribed() {}
    // Also called at once when this player leaves the room: texts published in this call still reach the others.
    virtual void OnUnsubscribed() {}
    // A text of a player of the room, this one included, in the order in which the server received them. Show it with
    // AsTyped: it may contain markup.
    virtual void OnChatMessage(const Player& /*sender*/, const std::string& /*text*/) {}
};

// The text chat of a room, over the connection of the world's realtime client. For a while, the server refuses the
// texts of a player who sends too many (RealtimeListener::OnRefused).
class ChatClient {
public:
    explicit ChatClient(ChatListener& listener);
    ~ChatClient();
    ChatClient(const ChatClient&) = delete;

    bool Connect();  // works only in a room; the chat ends with it
    void Disconnect();
    bool IsConnected() const;

    // Begin and end to receive texts, also those of this player.
    bool Subscribe();
    bool Unsubscribe();
    bool Publish(const std::string& text);

private:
    friend class RealtimeClient;
    struct State;
    std::shared_ptr<State> state;
};

}  // namespace engine
