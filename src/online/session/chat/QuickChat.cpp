#include "online/session/chat/QuickChat.h"

#include "core/ToolLibrary.h"

namespace game::TarnwickOnline {

void QuickChat::Launch() {
    _messageField->OnSubmit.Add(*this, [this](const std::string& text) {
        const auto chat = Chat::Instance();
        if (chat && chat->SendGlobalChatMessage(text)) _messageField->SetText("");
    });
    StartRoutine(ForgetLines());
}

void QuickChat::AddMessageToView(const Chat::ChatMessage& message) {
    if (lines.size() >= MAX_MESSAGES_COUNT) ForgetOldest();
    GameObject& line = Instantiate(*chatItemPrefab, &_scroll->content->transform);
    line.GetComponentInChildren<Text>(true)->SetText(message.ToText());
    line.SetActive(true);
    lines.emplace_back(line);
    QuorvantCOnline::Tools::UI::UITools::ScrollToBottom(*_scroll);
}

Routine QuickChat::ForgetLines() {
    for (;;) {
        while (lines.empty()) co_await NextFrame();
        co_await Seconds(10);
        if (!lines.empty()) ForgetOldest();
    }
}

void QuickChat::ForgetOldest() {
    if (lines.front()) Destroy(*lines.front());
    lines.erase(lines.begin());
}

}  // namespace game::TarnwickOnline
