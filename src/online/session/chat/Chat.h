#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/math/Color.h"
#include "engine/net/ChatClient.h"
#include "engine/net/RealtimeListener.h"
#include "engine/ui/Image.h"

namespace game::TarnwickOnline {

class ChatView;

// Messages that the players of a room write to each other, and notices of the game for this device's player. There are
// two views of them: the quick chat, which pops up beside the game, and the full one.
class Chat : public Singleton<Chat>, public ChatListener, public RealtimeListener {
public:
    enum class MessageType { Default, System, Error };
    struct ChatMessage {
        std::string SenderName, Message;
        std::string Timestamp;  // "14:05:59", local time
        MessageType Type = MessageType::Default;

        std::string ToText() const;  // with markup
    };
    static constexpr size_t most = 200;            // limit of messages: the oldest one is dropped
    static constexpr size_t longestMessage = 200;  // letters that a player can write

    Ref<ChatView> _quickChat, _fullChat;
    Ref<Image> textMessageButtonIcon;
    Color selectedButtonColor;
    float transitionTime = 0.2f;  // seconds

    // Sends to all players in the room, this device's included. Returns whether the message was sent; if not, the chat
    // tells the player why.
    bool SendGlobalChatMessage(const std::string& message);
    // Only this device's player reads it.
    void SendLocalChatMessage(const std::string& sender, const std::string& message, MessageType messageType);
    void ShowQuickChatTemp();                  // shows the quick chat for some seconds
    void SwapQuickChatVisibility(bool large);  // opens or closes the quick chat, until the player does it again
    void SwitchFullChatVisibility(bool visible);
    bool IsLarge() const;  // the quick chat is open, with its field to write
    void Close();          // closes both views, if the player can write in them
    const std::vector<ChatMessage>& Messages() const { return _messages; }

    void OnJoinedRoom() override { _chatClient->Connect(); }
    void OnChatConnected() override;
    void OnChatDisconnected(DisconnectCause cause) override;
    void OnChatState(const std::string& state) override;
    void OnSubscribed() override;
    void OnUnsubscribed() override;
    void OnChatMessage(const Player& sender, const std::string& text) override;

    void Wake() override;
    void OnDestroy() override;

private:
    void AddMessageToChat(ChatMessage message);
    void SwitchQuickChatVisibility(bool visible, bool large);
    void SwitchChatViewVisibility(ChatView& view, bool activate);
    Routine HideQuickChatLater();

    std::unique_ptr<ChatClient> _chatClient;
    std::vector<ChatMessage> _messages;
    RoutineHandle qucikChatShowRoutine;
};

}  // namespace game::TarnwickOnline
