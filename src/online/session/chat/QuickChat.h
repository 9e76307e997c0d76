#pragma once

// No scene of the game has this component.

#include <string>

#include "engine/base/Routine.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "online/session/chat/Chat.h"
#include "online/session/hud/UIListHandler.h"

namespace game::TarnwickOnline {

// A short list of messages, which forgets its oldest line every ten seconds, with a field to write in.
class QuickChat : public Component {
public:
    static constexpr size_t MAX_MESSAGES_COUNT = 10;

    Ref<InputField> _messageField;
    Ref<ScrollView> _scroll;
    Ref<GameObject> chatItemPrefab;  // template of a line, with a text

    void Launch();
    void AddMessageToView(const Chat::ChatMessage& message);
    size_t Count() const { return lines.size(); }

private:
    Routine ForgetLines();
    void ForgetOldest();

    std::vector<Ref<GameObject>> lines;
};

}  // namespace game::TarnwickOnline
