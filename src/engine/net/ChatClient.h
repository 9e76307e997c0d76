#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/net/RealtimeRecords.h"

namespace engine {

class Connection;

// What a chat client tells.
class ChatListener {
public:
    virtual ~ChatListener() = default;
    virtual void OnChatConnected() {}
    virtual void OnChatDisconnected(DisconnectCause) {}
    virtual void OnChatState(const std::string& /*state*/) {}
    virtual void OnSubscribed(const std::vector<std::string>& /*channels*/) {}
    virtual void OnUnsubscribed(const std::vector<std::string>& /*channels*/) {}
    // One text of one sender; they come in the order in which the server got them, the own ones too.
    virtual void OnChatMessage(const std::string& /*channel*/, const std::string& /*sender*/,
                               const std::string& /*text*/) {}
};

// Text chat in channels. It has a connection of its own and works in the world in which it was made.
class ChatClient {
public:
    explicit ChatClient(ChatListener& listener);
    ~ChatClient();
    ChatClient(const ChatClient&) = delete;

    // `server` is usually Realtime().RegionServer(), so that all players of a room meet in one place.
    bool Connect(const std::string& server, const std::string& appId, const std::string& version,
                 const std::string& nickname);
    // Sends what is still queued first, also when the client is destroyed right after.
    void Disconnect();
    bool IsConnected() const;

    bool Subscribe(const std::vector<std::string>& channels);
    bool Unsubscribe(const std::vector<std::string>& channels);
    bool Publish(const std::string& channel, const std::string& text);

private:
    struct State;
    std::shared_ptr<State> state;
};

}  // namespace engine
