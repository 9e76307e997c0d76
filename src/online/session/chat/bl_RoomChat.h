#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/net/RealtimeRecords.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "online/session/Allowance.h"

namespace game::TarnwickOnline {

// Short messages during a match, to all or to the player's own team. A key opens the field, Enter sends the line, and
// messages stay on the screen for some seconds. See Chat for longer talks.
class bl_RoomChat : public Singleton<bl_RoomChat> {
public:
    enum class MessageTarget { All, Team };

    static constexpr size_t longestLine = 80;  // letters that a player can write

    size_t messageBufferLenght = 7;  // lines
    bool CanUseTheChat = true;
    Ref<CanvasGroup> chatUIRoot;  // of the lines
    Ref<InputField> chatInputField;
    Ref<Text> chatText;
    MessageTarget messageTarget = MessageTarget::All;

    void SetChat(const std::string& text);
    // Only this device's player reads the line, together with the next one that comes. It may have markup, so pass no
    // text that players typed.
    void SetChatLocally(const std::string& line);
    void OnSubmit();  // opens the field, or sends what stands in it
    void SetActiveUI(bool active) { chatInputField->gameObject.SetActive(active); }
    void HideChat();  // the lines go within two seconds
    void Refresh();

    void Wake() override;
    void Start() override;
    void Update() override;
    void OnDisable() override;

private:
    void OnEvent(const RoomEvent& event);
    void ShowWaiting();
    void StopWriting();
    Routine WriteNextFrame();
    void ShowLines();

    std::vector<std::string> messages;  // with markup
    // Lines that wait, by player: of each, three are shown at once and then one a second, so that they can be read.
    std::map<int, std::deque<std::string>> waiting;
    Allowance pace{1, 3};
    double shownAt = 0, hiddenAt = 0;  // game time at which the lines appeared, and at which they begin to go
};

}  // namespace game::TarnwickOnline
