#include "online/session/chat/Chat.h"

#include "core/ShownName.h"
#include "engine/anim/Tween.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "engine/net/Player.h"
#include "engine/ui/Font.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "online/session/chat/ChatView.h"

namespace game::TarnwickOnline {

// The chat sends these for the player, in colour. What players type has no markup.
static constexpr std::string_view connected = "<color=#FFBD13>Connected</color>",
                                  disconnected = "<color=#FFBD13>Disconnected</color>";

std::string Chat::ChatMessage::ToText() const {
    const std::string sender = ShownName(SenderName, "Player");
    const bool isOwn = Message == connected || Message == disconnected;
    const std::string text = isOwn ? Message : AsTyped(Message);
    switch (Type) {
        case MessageType::Default: return "<color=#FF3E3E>" + sender + ":</color> " + text;
        case MessageType::System: return "<color=#FF3E3E>" + sender + ":</color> <color=#FFBD13>" + text + "</color>";
        case MessageType::Error: return "<color=#FFB74C>" + sender + ": " + text + "</color>";
    }
    return text;
}

// --- Coming and going ---

void Chat::Wake() {
    for (const auto& view : {_quickChat, _fullChat})
        if (view) view->Launch();
    _chatClient = std::make_unique<ChatClient>(*this);
    _chatClient->Connect();
}

void Chat::OnDestroy() {
    if (!_chatClient || !_chatClient->IsConnected()) return;
    OnUnsubscribed();
    _chatClient->Unsubscribe();
    _chatClient->Disconnect();
}

void Chat::OnChatConnected() {
    Log::Info("Connected to Chat");
    _chatClient->Subscribe();
}
void Chat::OnChatDisconnected(DisconnectCause) { Log::Info("Disconnected from Chat"); }
void Chat::OnChatState(const std::string& state) { Log::Info("ChatStateChange: " + state); }
void Chat::OnSubscribed() { _chatClient->Publish(std::string(connected)); }
void Chat::OnUnsubscribed() { _chatClient->Publish(std::string(disconnected)); }

// --- Messages ---

bool Chat::SendGlobalChatMessage(const std::string& message) {
    if (message.empty()) return false;
    if (_chatClient && _chatClient->Publish(message)) return true;
    SendLocalChatMessage("Server", "Your message was not sent: there is no connection", MessageType::Error);
    return false;
}

void Chat::SendLocalChatMessage(const std::string& sender, const std::string& message, MessageType messageType) {
    AddMessageToChat({sender, message, {}, messageType});
}

// Cuts long messages: a changed game could send pages that push away what the others say.
void Chat::OnChatMessage(const Player& sender, const std::string& text) {
    size_t end = 0, letters = 0;
    while (end < text.size() && letters++ < longestMessage) NextLetter(text, end);
    const std::string name = sender.Nickname();
    AddMessageToChat({CanBeSeen(name) ? name : ShownName(sender), text.substr(0, end), {}, MessageType::Default});
    ShowQuickChatTemp();
}

void Chat::AddMessageToChat(ChatMessage message) {
    message.Timestamp = Time().LocalDate().Format("HH:mm:ss");
    if (_messages.size() >= most) _messages.erase(_messages.begin());
    _messages.push_back(std::move(message));
    const std::string text = _messages.back().ToText();
    for (const auto& view : {_fullChat, _quickChat})
        if (view) view->AddMessageToView(text);
    Log::Info(_messages.back().Message);
}

// --- Views ---

bool Chat::IsLarge() const { return _quickChat && _quickChat->LastVisibiblity && _quickChat->IsLarge(); }

void Chat::ShowQuickChatTemp() {
    if (!_quickChat || IsLarge()) return;
    if (!_quickChat->LastVisibiblity) SwitchQuickChatVisibility(true, false);
    qucikChatShowRoutine.Stop();
    qucikChatShowRoutine = StartRoutine(HideQuickChatLater());
}

Routine Chat::HideQuickChatLater() {
    co_await Seconds(5);
    SwitchQuickChatVisibility(false, false);
}

// A chat that the player has opened himself stays open.
void Chat::SwapQuickChatVisibility(bool large) {
    if (large) qucikChatShowRoutine.Stop();
    const bool popsUp = _quickChat->LastVisibiblity && !_quickChat->IsLarge();
    SwitchQuickChatVisibility(!_quickChat->LastVisibiblity || (large && popsUp), large);
}

void Chat::SwitchQuickChatVisibility(bool visible, bool large) {
    SwitchChatViewVisibility(*_quickChat, visible);
    if (visible) _quickChat->SetLarge(large);
    if (visible && !large) return;
    if (textMessageButtonIcon) textMessageButtonIcon->color = visible ? selectedButtonColor : Color::White;
}

void Chat::SwitchFullChatVisibility(bool visible) {
    if (visible != _fullChat->LastVisibiblity)
        visible ? _fullChat->GoOnFrom(*_quickChat) : _quickChat->GoOnFrom(*_fullChat);
    if (visible && _quickChat->LastVisibiblity) SwitchQuickChatVisibility(false, true);
    SwitchChatViewVisibility(*_fullChat, visible);
}

void Chat::Close() {
    if (IsLarge()) SwapQuickChatVisibility(true);
    if (_fullChat) SwitchFullChatVisibility(false);
}

void Chat::SwitchChatViewVisibility(ChatView& view, bool activate) {
    CanvasGroup& group = *view.M_CanvasGroup;
    if (activate && !view.LastVisibiblity) group.alpha = 0;
    view.LastVisibiblity = activate;
    if (activate)
        view.Show();
    else if (!view.gameObject.ActiveSelf())
        return;
    Tweens::Kill(group);
    Tweens::Fade(group, activate ? 1 : 0, transitionTime).Ease(Ease::Linear).OnComplete([&view, activate] {
        if (!activate) view.Hide();
    });
}

}  // namespace game::TarnwickOnline
