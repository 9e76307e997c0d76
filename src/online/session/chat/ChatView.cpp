#include "online/session/chat/ChatView.h"

#include <algorithm>

#include "core/ToolLibrary.h"
#include "engine/ui/Canvas.h"
#include "online/session/chat/Chat.h"
#include "online/session/chat/OverChat.h"
#include "player/PanelWidgets.h"

namespace game::TarnwickOnline {

void ChatView::Launch() {
    _messageField->OnValueChanged.Add(*this, [this](const std::string&) { DrawSendButton(); });
    _sendButton->OnClick.Add(*this, &ChatView::Send);
    DrawSendButton();
}

// Each line has a fixed height, so that a new line does not lay out all others again.
void ChatView::AddMessageToView(const std::string& text) {
    if (_messageItems.size() >= Chat::most) {
        Destroy(_messageItems.front()->gameObject);
        _messageItems.erase(_messageItems.begin());
    }
    const bool isShort = _scroll->content->Size().y <= _scroll->GetComponent<CanvasRect>()->Size().y;
    const bool follows = !gameObject.ActiveInHierarchy() || isShort || _scroll->Position().y < 0.02f;
    GameObject& item = Instantiate(*chatItemPrefab->gameObject.Parent(), &_scroll->content->transform);
    auto& line = *item.GetComponentInChildren<Text>(true);
    line.SetText(text);
    auto& rect = *item.GetComponent<CanvasRect>();
    Measure(rect);
    item.SetActive(true);
    _messageItems.emplace_back(rect);
    if (follows) ScrollToBottom();
}

void ChatView::Measure(CanvasRect& item) const {
    item.SetSizeDelta({0, item.GetComponentInChildren<Text>(true)->PreferredSize(_scroll->content->Size().x).y});
}

void ChatView::ScrollToBottom() {
    if (!gameObject.ActiveInHierarchy()) return;
    if (Canvas* canvas = _scroll->content->GetCanvas()) canvas->Rebuild();
    QuorvantCOnline::Tools::UI::UITools::ScrollToBottom(*_scroll);
}

// Lines that are scrolled out of view are switched off, and cost nothing.
void ChatView::LateUpdate() {
    // Measures the lines again as soon as the view has its new size.
    const float now = _scroll->content->Size().x;
    if (std::exchange(width, now) == now && measuredFor != now) {
        measuredFor = now;
        for (const Ref<CanvasRect>& item : _messageItems) Measure(*item);
        ScrollToBottom();
    }
    const Rect window = _scroll->GetComponent<CanvasRect>()->LocalRect();
    for (const Ref<CanvasRect>& item : _messageItems) {
        const Vector3 place = _scroll->transform.InverseTransformPoint(item->transform.Position());
        const float height = item->SizeDelta().y;
        const bool isSeen = place.y - height < window.y + window.height && place.y + height > window.y;
        item->GetComponentInChildren<Text>(true)->SetEnabled(isSeen);
    }
}

// Shows the lines that have come while the view was hidden, perhaps with the whole play screen.
void ChatView::OnEnable() {
    if (LastVisibiblity) ScrollToBottom();
}

// Closes the chat when the play screen is hidden, as at a death or the end of a round. Otherwise its field would have
// the keyboard as soon as the screen is back.
void ChatView::OnDisable() {
    if (const auto chat = Chat::Instance(); chat && LastVisibiblity) chat->Close();
}

void ChatView::Show() { gameObject.SetActive(true); }

void ChatView::Hide() { gameObject.SetActive(false); }

void ChatView::SetLarge(bool on) {
    large = on;
    if (on) {
        transform.SetAsLastSibling();  // in front of whatever a map has put there
        for (OverChat* offer : transform.Parent()->GetComponentsInChildren<OverChat>(true))
            offer->transform.SetAsLastSibling();
    }
    writing->SetActive(on);
    _scroll->GetComponent<CanvasRect>()->Stretch(12, on ? 68 : 8, 12, 8);
    if (M_ScaleSwitcher) M_ScaleSwitcher->SwitchScale(on);
}

// A message that could not be sent stays in the field.
void ChatView::Send() {
    const auto chat = Chat::Instance();
    if (chat && chat->SendGlobalChatMessage(_messageField->GetText())) _messageField->SetText("");
    DrawSendButton();
}

void ChatView::GoOnFrom(ChatView& other) {
    _messageField->SetText(other._messageField->GetText());
    other._messageField->SetText("");
}

void ChatView::DrawSendButton() {
    const std::string& text = _messageField->GetText();
    _sendButton->SetInteractable(
        std::ranges::any_of(text, [](char letter) { return letter != ' ' && letter != '\t'; }));
}

}  // namespace game::TarnwickOnline
