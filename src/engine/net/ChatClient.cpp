#include "engine/net/ChatClient.h"

#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "engine/net/Protocol.h"
#include "engine/net/RealtimeClient.h"
#include "engine/net/Wire.h"

namespace engine {

using protocol::FromFront;
using protocol::ToFront;

struct ChatClient::State : NetworkUser {
    explicit State(ChatListener& listener) : network(Network::Current()), listener(&listener) {}

    Network& network;
    ChatListener* listener;  // null once the client is gone
    std::unique_ptr<Connection> connection;
    Bytes login;
    enum { Disconnected, Connecting, LoggingIn, Connected, Disconnecting } stage = Disconnected;

    bool Send(const WireWriter& message) {
        if (stage != Connected) return false;
        connection->Queue(message.bytes);
        return true;
    }
    void Change(decltype(stage) next, const char* text) {
        stage = next;
        Tell([&] { listener->OnChatState(text); });
    }
    template <class F> void Tell(F report) {
        if (!listener) return;
        try {
            report();
        } catch (...) {
            Log::Exception("a chat listener", std::current_exception());
        }
    }

    void ReceiveMessages() override;
    void Read(WireReader message);
    void SendMessages() override {
        if (connection) connection->Send();
    }
};

namespace {

WireWriter WithChannels(ToFront kind, const std::vector<std::string>& channels) {
    WireWriter message = Start(kind);
    message.Whole(int64_t(channels.size()));
    for (auto& channel : channels) message.Text(channel);
    return message;
}

std::vector<std::string> ReadChannels(WireReader& message) {
    std::vector<std::string> channels(message.Int(0, protocol::mostListed));
    for (auto& channel : channels) channel = message.Text();
    return channels;
}

}  // namespace

void ChatClient::State::ReceiveMessages() {
    if (stage == Disconnecting) {
        Change(Disconnected, "Disconnected");
        return Tell([&] { listener->OnChatDisconnected(DisconnectCause::OwnWish); });
    }
    if (!connection) return;
    connection->Receive();
    if (stage == Connecting && connection->IsOpen()) {
        connection->Queue(login);
        stage = LoggingIn;
    }
    while (connection && !connection->received.empty()) {
        const auto message = std::move(connection->received.front());
        connection->received.pop_front();
        try {
            Read(WireReader(message.data));
        } catch (const MalformedMessage& broken) {
            Log::Warning(std::string("a chat message could not be read: ") + broken.what());
        }
    }
    if (!connection || !connection->IsClosed()) return;
    const auto cause = connection->Cause();
    connection.reset();
    Change(Disconnected, "Disconnected");
    Tell([&] { listener->OnChatDisconnected(cause); });
}

void ChatClient::State::Read(WireReader message) {
    switch (FromFront(message.Byte())) {
        case FromFront::ChatLoggedIn: Change(Connected, "Connected"); return Tell([&] { listener->OnChatConnected(); });
        case FromFront::ChatSubscribed: {
            const auto channels = ReadChannels(message);
            return Tell([&] { listener->OnSubscribed(channels); });
        }
        case FromFront::ChatUnsubscribed: {
            const auto channels = ReadChannels(message);
            return Tell([&] { listener->OnUnsubscribed(channels); });
        }
        case FromFront::ChatMessage: {
            const std::string channel = message.Text(), sender = message.Text(), text = message.Text();
            return Tell([&] { listener->OnChatMessage(channel, sender, text); });
        }
        default: throw MalformedMessage("it is not a chat message");
    }
}

ChatClient::ChatClient(ChatListener& listener) : state(std::make_shared<State>(listener)) {
    state->network.Join(state);
}

ChatClient::~ChatClient() {
    state->listener = nullptr;
    Disconnect();
}

bool ChatClient::Connect(const std::string& server, const std::string& appId, const std::string& version,
                         const std::string& nickname) {
    if (state->stage != State::Disconnected || nickname.empty()) return false;
    WireWriter login = Start(ToFront::ChatLogin);
    login.Text(appId);
    login.Text(version);
    login.Text(nickname);
    state->login = login.bytes;
    state->connection = std::make_unique<Connection>(server, Realtime().settings.keepAliveInBackground);
    state->Change(State::Connecting, "Connecting");
    return true;
}

void ChatClient::Disconnect() {
    if (!state->connection) return;
    state->network.Finish(std::move(state->connection));
    state->Change(State::Disconnecting, "Disconnecting");
}

bool ChatClient::IsConnected() const { return state->stage == State::Connected; }

bool ChatClient::Subscribe(const std::vector<std::string>& channels) {
    return state->Send(WithChannels(ToFront::ChatSubscribe, channels));
}
bool ChatClient::Unsubscribe(const std::vector<std::string>& channels) {
    return state->Send(WithChannels(ToFront::ChatUnsubscribe, channels));
}
bool ChatClient::Publish(const std::string& channel, const std::string& text) {
    WireWriter message = Start(ToFront::ChatPublish);
    message.Text(channel);
    message.Text(text);
    return state->Send(message);
}

}  // namespace engine
