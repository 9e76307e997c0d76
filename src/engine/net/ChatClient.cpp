#include "engine/net/ChatClient.h"

#include "engine/net/ChatState.h"

namespace engine {

using protocol::ToRoom;

ChatClient::ChatClient(ChatListener& listener) : state(std::make_shared<State>(listener, Realtime().session)) {
    Realtime().session->chats.push_back(state);
}

ChatClient::~ChatClient() { state->listener = nullptr; }

bool ChatClient::Connect() {
    if (state->stage != State::Disconnected || !state->InRoom()) return false;
    state->stage = State::Connecting;
    state->Tell([](auto& listener) { listener.OnChatState("Connecting"); });
    return true;
}

void ChatClient::Disconnect() { state->Closed(DisconnectCause::OwnWish); }

bool ChatClient::IsConnected() const { return state->stage == State::Connected; }

bool ChatClient::Subscribe() {
    if (IsConnected()) state->wantsToHear = true;
    return IsConnected();
}

bool ChatClient::Unsubscribe() {
    if (IsConnected()) state->wantsToHear = false;
    return IsConnected();
}

bool ChatClient::Publish(const std::string& text) {
    const auto session = state->InRoom();
    if (!IsConnected() || !session || text.size() > protocol::longestText) return false;
    auto message = Start(ToRoom::Chat);
    message.Text(text);
    session->Send(message);
    return true;
}

// --- ChatClient::State ---

void ChatClient::State::Step() {
    if (stage == Connecting) {
        stage = Connected;
        Tell([](auto& listener) { listener.OnChatState("Connected"); });
        Tell([](auto& listener) { listener.OnChatConnected(); });
    } else if (stage == Disconnecting) {
        stage = Disconnected;
        Tell([](auto& listener) { listener.OnChatState("Disconnected"); });
        Tell([this](auto& listener) { listener.OnChatDisconnected(cause); });
    } else if (stage == Connected && isSubscribed != wantsToHear) {
        isSubscribed = wantsToHear;
        Tell([this](auto& listener) { isSubscribed ? listener.OnSubscribed() : listener.OnUnsubscribed(); });
    }
}

void ChatClient::State::Hear(const Player& sender, const std::string& text) {
    if (isSubscribed) Tell([&](auto& listener) { listener.OnChatMessage(sender, text); });
}

void ChatClient::State::BeforeLeaving() {
    if (stage != Connected || !isSubscribed) return;
    isSubscribed = wantsToHear = false;
    Tell([](auto& listener) { listener.OnUnsubscribed(); });
}

void ChatClient::State::Closed(DisconnectCause why) {
    if (stage == Disconnected || stage == Disconnecting) return;
    stage = Disconnecting;
    cause = why;
    isSubscribed = wantsToHear = false;
}

}  // namespace engine
