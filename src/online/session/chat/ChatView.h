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

// One of the lists of what was written, with a field to write in.
class ChatView : public Component {
public:
    Ref<InputField> _messageField;
    Ref<Button> _sendButton;
    Ref<ScrollView> _scroll;
    Ref<Text> chatItemPrefab;            // a line
    Ref<ScaleSwitcher> M_ScaleSwitcher;  // between small and large; none for one that is always large
    Ref<CanvasGroup> M_CanvasGroup;
    Ref<GameObject> writing;       // field and button: only a large one has room for them
    bool LastVisibiblity = false;  // it is shown, or on its way there

    void Launch();
    void AddMessageToView(const std::string& text);  // with markup
    void Show();
    void Hide();
    void SetLarge(bool on);
    bool IsLarge() const { return large; }
    void Send();
    void DrawSendButton();           // it works once there is something to say
    void GoOnFrom(ChatView& other);  // the player goes on here with the line that he writes there

    void LateUpdate() override;

private:
    void ScrollToBottom();
    void Measure(CanvasRect& item) const;

    std::vector<Ref<CanvasRect>> _messageItems;  // the oldest first
    bool large = false;
    float width = 0, measuredFor = 0;  // of the lines: as it was in the last frame, and when they were set
};

}  // namespace TarnwickOnline

}  // namespace game
