#pragma once

#include <string>
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace game {

class ScaleSwitcher;

namespace TarnwickOnline {

// A list of chat messages, with a field to write in.
class ChatView : public Component {
public:
    Ref<InputField> _messageField;
    Ref<Button> _sendButton;
    Ref<ScrollView> _scroll;
    Ref<Text> chatItemPrefab;            // template of a line
    Ref<ScaleSwitcher> M_ScaleSwitcher;  // between small and large; null for a view that is always large
    Ref<CanvasGroup> M_CanvasGroup;
    Ref<GameObject> writing;       // field and button: only a large view has room for them
    bool LastVisibiblity = false;  // the view is shown, or about to be

    void Launch();
    void AddMessageToView(const std::string& text);  // the text may have markup
    void Show();
    void Hide();
    void SetLarge(bool on);
    bool IsLarge() const { return large; }
    void Send();
    void DrawSendButton();           // the button works once there is something to send
    void GoOnFrom(ChatView& other);  // takes over the line that the player is writing there

    void LateUpdate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void ScrollToBottom();
    void Measure(CanvasRect& item) const;

    std::vector<Ref<CanvasRect>> _messageItems;  // the oldest first
    bool large = false;
    float width = 0, measuredFor = 0;  // width of the lines: in the last frame, and when they were measured
};

}  // namespace TarnwickOnline

}  // namespace game
